/*
 * Warns that imported prices are taken as before VAT; the file step and the preview step both show
 * it, so it is seen before anything is imported.
 */
import { TriangleAlert } from 'lucide-react'
import { useT } from '#renderer/ui/language.ts'

const NOTE = {
  en: 'Prices in the file are read before VAT. VAT is added to each selling price, so do not import shelf prices.',
  ar: 'تُقرأ أسعار الملف قبل الضريبة، وتُضاف الضريبة إلى كل سعر بيع. لا تستورد أسعاراً شاملة الضريبة.',
}

export function BeforeVatNote() {
  const t = useT()
  return (
    <p className="flex items-start gap-2 rounded-medium bg-warn-soft px-3 py-2 text-small text-warn">
      <TriangleAlert className="mt-0.5 size-4 shrink-0" aria-hidden />
      {t(NOTE)}
    </p>
  )
}
