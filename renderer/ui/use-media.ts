import { useSyncExternalStore } from 'react'

/** Follows a media condition as the window changes. */
export const useMedia = (condition: string): boolean =>
  useSyncExternalStore(
    changed => {
      const media = matchMedia(condition)
      media.addEventListener('change', changed)
      return () => media.removeEventListener('change', changed)
    },
    () => matchMedia(condition).matches,
  )
