/*
 * Draws the state of the image hook and passes the clicks back to it; no image state is kept here.
 * A chosen file goes to image.choose and the remove button calls image.remove, after which the new
 * state arrives through the image prop. The chooser offers the types listed in ALLOWED_MIME, and
 * both controls are disabled while an image is being prepared.
 */
import { ImageIcon, Trash2, Upload } from 'lucide-react'
import { Button, buttonClasses } from '#renderer/ui/button.tsx'
import { FileChooser } from '#renderer/ui/file-chooser.tsx'
import { useT } from '#renderer/ui/language.ts'
import { ALLOWED_MIME } from './prepare-product-image.ts'
import type { ProductImage } from './use-product-image.ts'

const labels = {
  title: { en: 'Product image', ar: 'صورة المنتج' },
  choose: { en: 'Choose image', ar: 'اختر صورة' },
  upload: { en: 'Upload', ar: 'رفع صورة' },
  replace: { en: 'Replace', ar: 'استبدال' },
  remove: { en: 'Remove', ar: 'إزالة' },
  preparing: { en: 'Processing...', ar: 'جارٍ تجهيز الصورة...' },
}

interface ProductImageUploaderProps {
  readonly image: ProductImage
}

/** Previews the product image, and lets the user replace or remove it. */
export function ProductImageUploader({ image }: ProductImageUploaderProps) {
  const t = useT()
  // preview and isThere are used apart: the picture needs a preview and otherwise gives way to the
  // icon, while the remove button and the word for replacing follow isThere. An image without a
  // preview can therefore still be replaced or removed. While preparing, that label wins over the
  // other two.
  const { isThere, isPreparing, preview, error } = image
  return (
    <div>
      <p className="mb-1.5 font-medium">{t(labels.title)}</p>
      <div className="flex items-center gap-3">
        <div className="flex size-16 shrink-0 items-center justify-center overflow-hidden rounded-medium border bg-sunken text-quiet">
          {preview ? (
            <img src={preview} alt="" className="size-full object-cover" />
          ) : (
            <ImageIcon aria-hidden />
          )}
        </div>
        <FileChooser
          label={t(labels.choose)}
          accept={ALLOWED_MIME.join()}
          disabled={isPreparing}
          className={buttonClasses({})}
          onChoose={image.choose}
        >
          <Upload aria-hidden />
          {t(isPreparing ? labels.preparing : isThere ? labels.replace : labels.upload)}
        </FileChooser>
        {isThere && (
          <Button look="ghost" disabled={isPreparing} onClick={image.remove}>
            <Trash2 />
            {t(labels.remove)}
          </Button>
        )}
      </div>
      {error && (
        <p role="alert" className="mt-1.5 text-small text-bad">
          {t(error)}
        </p>
      )}
    </div>
  )
}
