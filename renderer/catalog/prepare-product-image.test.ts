/*
 * Checks which files are refused before decoding, and how image dimensions are scaled down.
 */
import { expect, test } from 'vitest'
import { fitInto, imageFaults, prepareProductImage } from './prepare-product-image.ts'

// The second file is one byte over the 10 MiB limit.
test.each([
  ['image/gif', 10, imageFaults.type],
  ['image/jpeg', 10 * 1024 * 1024 + 1, imageFaults.tooLarge],
])('a %s of %d bytes is refused unread', async (type, size, label) => {
  const file = new File([new Uint8Array(size)], 'photo', { type })
  await expect(prepareProductImage(file)).rejects.toMatchObject({ label })
})

// In the last case the scale is 640 / 5000 = 0.128; the height 0.256 rounds to 0 and is raised to
// 1.
test.each([
  [640, 4000, 3000, 640, 480],
  [480, 3000, 4000, 360, 480],
  [640, 300, 200, 300, 200],
  [640, 5000, 2, 640, 1],
])('within %d pixels, %d × %d becomes %d × %d', (maxDimension, width, height, newWidth, newHeight) =>
  expect(fitInto(maxDimension, width, height)).toEqual({ width: newWidth, height: newHeight }),
)
