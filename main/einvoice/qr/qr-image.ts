import { encodeQR } from 'qr'
import { ZATCAError } from '../errors.ts'
import { type Result, resultOf } from '../result.ts'
import { blackAndWhitePng } from './png.ts'

const LEVELS = { L: 'low', M: 'medium', Q: 'quartile', H: 'high' } as const

interface QRImageOptions {
  readonly errorCorrectionLevel?: keyof typeof LEVELS
  /** In pixels; the image is wider when its modules would get less than a pixel each. */
  readonly width?: number
  /** In modules. */
  readonly margin?: number
}

export const generateQRDataURL = (
  payload: string,
  { errorCorrectionLevel = 'M', width = 300, margin = 2 }: QRImageOptions = {},
): Result<string> =>
  resultOf(
    () => {
      // the encoder makes no symbol without a margin
      const framed = encodeQR(payload, 'raw', { ecc: LEVELS[errorCorrectionLevel], border: margin || 1 })
      const modules = margin === 0 ? framed.slice(1, -1).map(row => row.slice(1, -1)) : framed
      const png = blackAndWhitePng(modules, Math.max(width, modules.length))
      return `data:image/png;base64,${png.toString('base64')}`
    },
    reason => new ZATCAError(`QR generation failed: ${reason}`, 'QR_ERROR'),
  )
