import { type ComponentType, type LazyExoticComponent, lazy } from 'react'

/** `lazy` caches a failed import, so a failure replaces it and the next visit retries. */
export function lazyWithRetry<Props>(
  load: () => Promise<ComponentType<Props>>,
): () => LazyExoticComponent<ComponentType<Props>> {
  const fresh = (): LazyExoticComponent<ComponentType<Props>> =>
    lazy(async () => {
      try {
        return { default: await load() }
      } catch (failure) {
        current = fresh()
        throw failure
      }
    })
  let current = fresh()
  return () => current
}
