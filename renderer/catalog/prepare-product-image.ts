import { AuthDomainError, refusal } from '#contract/domain-error.ts'
import type { Label } from '#renderer/ui/language.ts'
import { contentOf, readAsDataUrl } from '#renderer/ui/read-as-data-url.ts'
import type { PreparedImage } from './product-image-change.ts'

export const ALLOWED_MIME = ['image/png', 'image/jpeg', 'image/webp']
const MAX_INPUT_BYTES = 10 * 1024 * 1024
const MAX_OUTPUT_CHARS = 200_000
/** Tried in order until the image is small enough. */
const ENCODINGS = [
  { maxDimension: 640, quality: 0.75 },
  { maxDimension: 480, quality: 0.65 },
]

export const imageFaults = {
  type: { en: 'Supported formats: PNG, JPEG or WebP', ar: 'الصيغ المدعومة: PNG أو JPEG أو WebP' },
  tooLarge: {
    en: 'Image could not be compressed enough — try a smaller one',
    ar: 'تعذر ضغط الصورة بما يكفي — جرّب صورة أصغر',
  },
  unreadable: { en: 'Could not read the image', ar: 'تعذر قراءة الصورة' },
}

/** Compresses the file to a small JPEG; refuses one that can't be stored. */
export async function prepareProductImage(file: File): Promise<PreparedImage> {
  if (!ALLOWED_MIME.includes(file.type)) throw refusal(imageFaults.type)
  if (file.size > MAX_INPUT_BYTES) throw refusal(imageFaults.tooLarge)
  const image = await loadElement(await readAsDataUrl(file))
  return firstThatFits(ENCODINGS, ({ maxDimension, quality }) =>
    canvasToDataUrl(image, maxDimension, quality),
  )
}

/** The first JPEG that is small enough to store; `encode` gives the data URL of one attempt. */
export function firstThatFits<Attempt>(
  attempts: readonly Attempt[],
  encode: (attempt: Attempt) => string,
): PreparedImage {
  for (const attempt of attempts) {
    const data = contentOf(encode(attempt))
    if (data && data.length <= MAX_OUTPUT_CHARS) return { mimeType: 'image/jpeg', data }
  }
  throw refusal(imageFaults.tooLarge)
}

export async function loadElement(address: string): Promise<HTMLImageElement> {
  const image = new Image()
  image.src = address
  await image.decode()
  return image
}

export function newDrawingContext(width: number, height: number): CanvasRenderingContext2D {
  const context = Object.assign(document.createElement('canvas'), { width, height }).getContext('2d')
  if (!context) throw new Error('This page cannot draw')
  return context
}

function canvasToDataUrl(image: HTMLImageElement, maxDimension: number, quality: number): string {
  const { width, height } = fitInto(maxDimension, image.naturalWidth, image.naturalHeight)
  const context = newDrawingContext(width, height)
  context.fillStyle = 'white' // transparent pixels would turn black in a JPEG
  context.fillRect(0, 0, width, height)
  context.imageSmoothingQuality = 'high'
  context.drawImage(image, 0, 0, width, height)
  return context.canvas.toDataURL('image/jpeg', quality)
}

/** Scales down only, never up. */
export function fitInto(maxDimension: number, width: number, height: number) {
  const scale = Math.min(1, maxDimension / Math.max(width, height))
  const scaled = (length: number) => Math.max(1, Math.round(length * scale))
  return { width: scaled(width), height: scaled(height) }
}

/** Why the image can't be used. Whatever isn't refused couldn't be read. */
export const imageErrorMessage = (failure: unknown): Label =>
  failure instanceof AuthDomainError ? failure.label : imageFaults.unreadable
