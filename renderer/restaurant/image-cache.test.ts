/*
 * Drives the image cache with a fetch that settles when the test says so, which makes the order
 * and number of fetches visible. A request records its product id at once; the test then answers
 * or fails that id and awaits what the tile was shown. Each test builds its own cache, so they
 * share no state.
 */
import { expect, test } from 'vitest'
import type { ProductImageResult } from '#contract/products.ts'
import { createImageCache, type ImageAddress } from './image-cache.ts'

const address = (data: string) => `data:image/jpeg;base64,${data}`
const picture = (id: string, updatedAt = 'monday') => ({ id, updatedAt })

function cacheWithSlowService(mostCharacters?: number) {
  const asked: string[] = []
  // A later fetch of the same id replaces the earlier promise, so `answer` and `fail` settle the
  // latest one.
  const answers = new Map<string, PromiseWithResolvers<ProductImageResult>>()
  const cache = createImageCache(productId => {
    const answer = Promise.withResolvers<ProductImageResult>()
    asked.push(productId)
    answers.set(productId, answer)
    return answer.promise
  }, mostCharacters)
  const shown = (id: string, updatedAt?: string) =>
    new Promise<ImageAddress>(resolve => cache.request(picture(id, updatedAt), resolve))
  const answer = (productId: string, data = productId) =>
    answers.get(productId)?.resolve({ productId, mimeType: 'image/jpeg', data })
  const fail = (productId: string) => answers.get(productId)?.reject(new Error('offline'))
  return { cache, asked, shown, answer, fail }
}

test('a picture is fetched once, also when that fails, and again only after its product has changed', async () => {
  const { asked, shown, answer, fail } = cacheWithSlowService()
  const tiles = Promise.all([shown('tea'), shown('tea'), shown('cake')])
  answer('tea')
  fail('cake')
  expect(await tiles).toEqual([address('tea'), address('tea'), null])
  expect([await shown('tea'), await shown('cake')]).toEqual([address('tea'), null])

  const changed = shown('tea', 'tuesday')
  // `request` starts the fetch before it returns, so Tuesday's promise is already there to be
  // answered.
  answer('tea', 'new')
  expect(await changed).toBe(address('new'))
  expect(asked).toEqual(['tea', 'cake', 'tea'])
})

test('four are fetched at a time, and none whose tile has gone before its turn', async () => {
  const { cache, asked, shown, answer } = cacheWithSlowService()
  const [first] = [...'abcd'].map(id => shown(id))
  // Fifth in line behind four unanswered fetches, so it is still waiting when it is withdrawn.
  const withdraw = cache.request(picture('gone'), () => {})
  void shown('e')
  void shown('f')
  withdraw()
  expect(asked).toEqual([...'abcd'])
  answer('a')
  // By the time this tile has its picture, `e` has taken the freed place and `f` still waits.
  await first
  expect(asked).toEqual([...'abcde'])
})

test('the oldest pictures make room for new ones', async () => {
  // Room for two addresses of equal length: the third exceeds it, and `a`, kept first, is dropped.
  const { cache, shown, answer } = cacheWithSlowService(2 * address('a').length)
  const tiles = Promise.all([...'abc'].map(id => shown(id)))
  for (const id of 'abc') answer(id)
  await tiles
  expect([...'abc'].map(id => cache.peek(picture(id)))).toEqual([undefined, address('b'), address('c')])
})
