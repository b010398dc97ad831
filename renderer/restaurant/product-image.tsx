import { useEffect, useRef, useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { createImageCache, type ImageKey } from './image-cache.ts'

/** One for all thumbnails, so that a picture outlives its tile and its page. */
const imageCache = createImageCache(id => ipcClient.products.getImage(id))

// `rootMargin` widens only the window, `scrollMargin` the lists that scroll in it
const NEAR = { rootMargin: '200px', scrollMargin: '200px' }

interface ProductImageProps {
  readonly product: ImageKey & { readonly hasImage: boolean }
}

/** The product's picture over its positioned parent, fetched when that comes near the visible area. */
export const ProductImage = ({ product: { id, updatedAt, hasImage } }: ProductImageProps) =>
  hasImage && <LazyImage key={id + updatedAt} id={id} updatedAt={updatedAt} />

function LazyImage({ id, updatedAt }: ImageKey) {
  const [address, setAddress] = useState(() => imageCache.peek({ id, updatedAt }))
  const [isLoaded, setLoaded] = useState(address !== undefined)
  const place = useRef<HTMLSpanElement>(null)
  useEffect(() => {
    if (address !== undefined || !place.current) return
    let withdraw: (() => void) | undefined
    // a tile that is scrolled past before its turn asks for nothing
    const watcher = new IntersectionObserver(changes => {
      withdraw?.()
      if (changes.at(-1)?.isIntersecting) withdraw = imageCache.request({ id, updatedAt }, setAddress)
    }, NEAR)
    watcher.observe(place.current)
    return () => {
      watcher.disconnect()
      withdraw?.()
    }
  }, [id, updatedAt, address])

  return (
    <span ref={place} aria-hidden className="absolute inset-0">
      {address && (
        <img
          src={address}
          alt=""
          draggable={false}
          decoding="async"
          className={`size-full object-cover transition-opacity duration-200 ${isLoaded ? '' : 'opacity-0'}`}
          onLoad={() => setLoaded(true)}
          onError={() => setAddress(null)}
        />
      )}
    </span>
  )
}
