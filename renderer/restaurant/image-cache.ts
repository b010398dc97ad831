import type { ProductImageResult } from '#contract/products.ts'

/** A product's picture as it was at the product's last change. */
export interface ImageKey {
  readonly id: string
  readonly updatedAt: string
}

/** A data address; null when there is no picture, or fetching it failed. */
export type ImageAddress = string | null

interface Wish extends ImageKey {
  readonly show: (address: ImageAddress) => void
}

/** A tap's request waits behind at most this many pictures. */
const MAX_AT_ONCE = 4
/** Over 300 of the largest pictures that the item dialog saves, and about 1,000 ordinary ones. */
const MAX_CHARACTERS = 64_000_000

const nameOf = ({ id, updatedAt }: ImageKey) => `${id}@${updatedAt}`

/** Fetches each picture once, a few at a time, and forgets the oldest when they take too much memory. */
export function createImageCache(
  fetchImage: (productId: string) => Promise<ProductImageResult | null>,
  mostCharacters = MAX_CHARACTERS,
) {
  const addresses = new Map<string, ImageAddress>()
  const wishes = new Set<Wish>()
  const underWay = new Set<string>()
  let characters = 0

  function keep(name: string, address: ImageAddress) {
    addresses.set(name, address)
    characters += address?.length ?? 0
    for (const [oldest, dropped] of addresses) {
      if (characters <= mostCharacters) break
      addresses.delete(oldest)
      characters -= dropped?.length ?? 0
    }
  }

  async function load(productId: string, name: string) {
    underWay.add(name)
    // the tile keeps its letter and sells all the same
    const image = await fetchImage(productId).catch(() => null)
    const address = image && `data:${image.mimeType};base64,${image.data}`
    underWay.delete(name)
    keep(name, address)
    for (const wish of wishes) if (nameOf(wish) === name && wishes.delete(wish)) wish.show(address)
    loadNext()
  }

  function loadNext() {
    for (const wish of wishes) {
      if (underWay.size >= MAX_AT_ONCE) return
      if (!underWay.has(nameOf(wish))) void load(wish.id, nameOf(wish))
    }
  }

  /** Undefined for a picture that has to be fetched. */
  const peek = (key: ImageKey): ImageAddress | undefined => addresses.get(nameOf(key))

  /** Calls `show` once the picture is there. The returned function withdraws the wish. */
  function request({ id, updatedAt }: ImageKey, show: Wish['show']): () => void {
    const wish = { id, updatedAt, show }
    const known = peek(wish)
    if (known === undefined) wishes.add(wish)
    else show(known)
    loadNext()
    return () => wishes.delete(wish)
  }
  return { peek, request }
}
