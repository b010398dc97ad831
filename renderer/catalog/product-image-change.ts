/** What a form does to the image of its product. */
export type ProductImageChange =
  | { readonly status: 'unchanged' }
  | { readonly status: 'removed' }
  | ({ readonly status: 'selected' } & PreparedImage)

export interface PreparedImage {
  readonly mimeType: 'image/jpeg'
  /** Base64. */
  readonly data: string
}

/** The change as a product request carries it: what is absent stays, and null removes. */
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
