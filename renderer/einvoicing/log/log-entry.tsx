/*
 * Shows one journal entry as a list item: a badge for the outcome, the step, the time and context,
 * then the readable summary lines. The full detail follows as JSON when the entry is open. Whether
 * it is open is decided by the parent, and the button only asks for a change by sending the
 * entry's id or undefined.
 */
import { memo } from 'react'
import type { ZatcaJournalEntry, ZatcaJournalOutcome, ZatcaJournalStep } from '#contract/zatca-onboarding.ts'
import { Badge, type Tone } from '#renderer/ui/badge.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { formatDateTime } from '#renderer/ui/format-date.ts'
import { ScrollArea } from '#renderer/ui/scroll-area.tsx'
import { TextLines } from '../text-lines.tsx'
import { logContext, logSummary } from './log-summary.ts'

/**
 * The keys are plain strings, so a stored step without a label can be looked up too and is then
 * shown by its raw name. `satisfies` still rejects a misspelled step, but doesn't demand a label
 * for each one.
 */
const STEP_LABELS = new Map<string, string>([
  ['device.create', 'إنشاء الجهاز'],
  ['csr.generate', 'إنشاء المفتاح وطلب الشهادة (CSR)'],
  ['ccsid', 'رمز OTP ← شهادة الامتثال'],
  ['compliance', 'فحص مطابقة'],
  ['pcsid', 'شهادة الإنتاج'],
  ['onboard', 'ربط كامل'],
  ['renew', 'تجديد الشهادة'],
  ['unlink', 'فك الربط'],
] satisfies [ZatcaJournalStep, string][])

const OUTCOMES: Readonly<Record<ZatcaJournalOutcome, { label: string; tone: Tone }>> = {
  start: { label: 'بدأت', tone: 'neutral' },
  ok: { label: 'نجحت', tone: 'good' },
  fail: { label: 'فشلت', tone: 'bad' },
  refused: { label: 'رُفضت', tone: 'warn' },
}

/**
 * memo compares these props by identity. The list has to pass the same `entry` objects and a
 * stable `onOpen`, or every entry renders again.
 */
interface LogEntryProps {
  readonly entry: ZatcaJournalEntry
  readonly isOpen: boolean
  /** Undefined closes it. */
  readonly onOpen: (id: number | undefined) => void
}

/** One step of the journal. Memoized: opening one of a thousand must not render the others. */
export const LogEntry = memo(function LogEntry({ entry, isOpen, onOpen }: LogEntryProps) {
  const { id, at, deviceId, step, outcome, detail } = entry
  // Without the fallback, a stored outcome that the table doesn't name would throw here, while the
  // list renders.
  const { label, tone } = OUTCOMES[outcome] ?? OUTCOMES.ok
  // The JSON is built only for an open entry. The detail is spread last in it, so a detail field
  // named `id` or `deviceId` would replace the entry's own.
  return (
    <li className="flex flex-col gap-1 px-4 py-2.5">
      <div className="flex items-start gap-3">
        <p className="flex min-h-8 grow flex-wrap items-center gap-x-3 text-small text-quiet">
          <Badge tone={tone}>{label}</Badge>
          <bdi className="text-body font-medium text-ink">{STEP_LABELS.get(step) ?? step}</bdi>
          <bdi className="tabular-nums">{formatDateTime(at)}</bdi>
          {logContext(detail).map(text => (
            <span key={text}>{text}</span>
          ))}
        </p>
        <Button
          look="ghost"
          size="small"
          aria-expanded={isOpen}
          onClick={() => onOpen(isOpen ? undefined : id)}
        >
          {isOpen ? 'إخفاء التفاصيل' : 'كل التفاصيل'}
        </Button>
      </div>
      <TextLines className="text-small" lines={logSummary(detail)} />
      {isOpen && (
        <ScrollArea dir="ltr" className="mt-1 max-h-80 overflow-auto rounded-small bg-sunken p-3">
          <pre className="font-mono text-tiny">{JSON.stringify({ id, deviceId, ...detail }, null, 2)}</pre>
        </ScrollArea>
      )}
    </li>
  )
})
