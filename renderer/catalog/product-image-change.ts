/** The form's pending change to the product image. */
export type ProductImageChange =
  | { readonly status: 'unchanged' }
  | { readonly status: 'removed' }
  | ({ readonly status: 'selected' } & PreparedImage)

/** Remembered with the entries of a form that has been sent. */
export interface SentImage {
  readonly image: ProductImageChange
}

export interface PreparedImage {
  readonly mimeType: 'image/jpeg'
  /** Base64. */
  readonly data: string
}

/** The image fields of a product request: absent keeps the stored image, null removes it. */
export function imageFields(change: ProductImageChange) {
  switch (change.status) {
    case 'unchanged':
      return {}
    case 'removed':
      return { imageMimeType: null, imageData: null }
    case 'selected':
      return { imageMimeType: change.mimeType, imageData: change.data }
  }
}
