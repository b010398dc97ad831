/*
 * Checks how a count sheet turns typing, leaving and scanning into requests, and what a field
 * shows meanwhile. Most tests use a sheet whose requests wait in a queue until the test answers
 * them, which lets them type while a save is still on its way. They then compare the log of sent
 * counts with the text and state of the line. As a save finishes a little after its answer, tests
 * wait with saveAll or a poll before they look.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { type CountLine, countText, createCountSheet, failedCounts } from './count-sheet.ts'

/**
 * The same product gives the same line id, so a line in an answer replaces the count of the line
 * that was sent.
 */
const lineOf = (productId: string, fields: Partial<CountLine> = {}): CountLine => ({
  id: `line-${productId}`,
  stocktakeId: 'spring',
  productId,
  productSku: productId,
  productName: productId,
  productNameAr: null,
  expectedQty: 10,
  countedQty: null,
  variance: null,
  ...fields,
})
const tea = lineOf('tea')
const rice = lineOf('rice')

/** As the service answers a count: what was confirmed is what it expects, which has been 8 for a while. */
const saved = (productId: string, countedQty: number | null) => [
  lineOf(productId, { expectedQty: 8, countedQty: countedQty ?? 8 }),
]

/** A sheet whose service answers only when it is told to. */
function openSheet() {
  const sent: string[] = []
  const waiting: PromiseWithResolvers<void>[] = []
  const sheet = createCountSheet(({ productId, countedQty, countedMsAgo = 0 }) => {
    const answer = Promise.withResolvers<void>()
    // Ages below a minute are left out, so that the real milliseconds of a run don't change the
    // log.
    const age = countedMsAgo < 60_000 ? '' : `, ${Math.round(countedMsAgo / 60_000)} min ago`
    sent.push(`${productId} ${countedQty ?? 'as expected'}${age}`)
    waiting.push(answer)
    return answer.promise.then(() => saved(productId, countedQty))
  })
  async function answer(failure?: Error) {
    // Each request is sent only after the one before has ended, so it has to be waited for.
    // Exactly 1 also proves that no second one went out beside it.
    await expect.poll(() => waiting.length).toBe(1)
    const request = waiting.shift()
    if (failure) request?.reject(failure)
    else request?.resolve()
    // Waits for a refused request too, without throwing here.
    await Promise.allSettled([request?.promise])
  }
  // What a user does who types into a field and goes on with Enter.
  function count(line: CountLine, text: string) {
    sheet.type(line, text)
    sheet.confirm(line)
  }
  function shown(line: CountLine) {
    const count = sheet.store.getState().get(line.id)
    return [countText(line, count), count?.state]
  }
  return { sheet, sent, answer, count, shown }
}

// One test fakes the date, which must not reach the others.
afterEach(() => void vi.useRealTimers())

test.each<[string, Partial<CountLine>, string | undefined, (number | null)[], string]>([
  ['an untouched line is as expected by now', {}, undefined, [null], '8'],
  ['the expected quantity can be typed, as a count', {}, '10', [10], '10'],
  ['a typed 0 is 0', {}, '0', [0], '0'],
  ['an emptied field counts nothing', {}, '', [], ''],
  ['an emptied field keeps an earlier count', { countedQty: 7 }, '', [], ''],
  ['a counted line is not sent again', { countedQty: 7 }, undefined, [], '7'],
  ['a counted line that is typed anew is', { countedQty: 7 }, '7', [7], '7'],
])('leaving a field: %s', async (_, fields, typed, expected, shown) => {
  const sent: (number | null)[] = []
  const sheet = createCountSheet(async ({ productId, countedQty }) => {
    sent.push(countedQty)
    return saved(productId, countedQty)
  })
  const line = lineOf('tea', fields)
  // Compared with undefined, since '' is a case of its own: an emptied field.
  if (typed !== undefined) sheet.type(line, typed)
  sheet.confirm(line)
  // The second call finds the count as saving, and the one after saveAll finds it saved. Neither
  // may send it again.
  sheet.confirm(line)
  expect(await sheet.saveAll('spring')).toBe(true)
  sheet.confirm(line)
  await sheet.saveAll('spring')
  expect(sent).toEqual(expected)
  expect(countText(line, sheet.store.getState().get(line.id))).toBe(shown)
})

test.each<[string, Partial<CountLine>, string | undefined, string, string | undefined]>([
  ['proposed', {}, undefined, '10', undefined],
  ['proposed', { expectedQty: -3 }, undefined, '0', undefined],
  ['saved', { countedQty: 7 }, undefined, '7', undefined],
  ['half typed', {}, '4', '4', 'typed'],
  ['just typed, and as proposed,', {}, '10', '10', 'typed'],
])('a scan leaves a %s count as it was', (_, fields, typed, text, state) => {
  const { sheet, shown } = openSheet()
  const line = lineOf('tea', fields)
  if (typed) sheet.type(line, typed)
  // All three keys come at 1000, so they are one burst, and only the first remembers what was
  // there before. An earlier typed text has time 0, and the gap of 1000 ms keeps it out of the
  // burst.
  for (const soFar of ['6', '62', '628']) sheet.type(line, soFar, 1000)
  // The field gives back the text from before the scan. As it equals the remembered text, the
  // earlier count returns with its state, even when there was none.
  sheet.takeBack(line, text)
  expect(shown(line)).toEqual([text, state])
})

test.each<[string, Partial<CountLine>, string[], string[], string, string | undefined]>([
  ['a proposed quantity', {}, [], [], '10', undefined],
  ['a loaded count', { countedQty: 7 }, [], [], '7', undefined],
  ['a count that was just saved', {}, ['7'], ['tea 7'], '7', 'saved'],
])(
  'a field that was typed into, emptied and left shows again %s',
  async (_, fields, counts, sent, ...end) => {
    const { sheet, sent: all, answer, count, shown } = openSheet()
    const line = lineOf('tea', fields)
    for (const text of counts) {
      count(line, text)
      await answer()
      await sheet.saveAll('spring')
    }
    // A blank text is as empty as '', so neither becomes a 0.
    for (const text of ['5', ' ', '']) sheet.type(line, text, performance.now())
    sheet.confirm(line) // by Enter
    // After Enter, which leaves an emptied field alone, this puts back what held before the 5: the
    // saved count, or no entry at all, so that the line speaks for itself.
    sheet.saveIfTyped(line)
    expect([all, shown(line)]).toEqual([sent, end])
  },
)

test('a count that was still on its way when its field was emptied goes out again', async () => {
  const { sheet, sent, answer, count, shown } = openSheet()
  count(tea, '7')
  sheet.type(tea, '')
  // The field has been emptied since, so this failure isn't recorded anywhere.
  await answer(new Error('No connection'))
  // The 7 still holds, but whether it was saved is unknown here. It is sent once more instead of
  // being taken for saved.
  sheet.saveIfTyped(tea)
  await answer()
  expect(await sheet.saveAll('spring')).toBe(true)
  expect([sent, shown(tea)]).toEqual([
    ['tea 7', 'tea 7'],
    ['7', 'saved'],
  ])
})

test('emptying a field takes back what was refused, and not the count before it', async () => {
  const { sheet, sent, answer, count, shown } = openSheet()
  count(tea, '7')
  await answer()
  await sheet.saveAll('spring')
  count(tea, '12.5')
  await answer(new Error('A counted quantity is a whole number'))
  await expect.poll(() => shown(tea)).toEqual(['12.5', 'failed'])
  // Looking back from the empty text, 12.5 is passed over because it is no valid quantity, and the
  // saved 7 is found. It is put back without a request.
  sheet.type(tea, '')
  sheet.saveIfTyped(tea)
  expect([sent, shown(tea)]).toEqual([
    ['tea 7', 'tea 12.5'],
    ['7', 'saved'],
  ])
})

test('counts go out one at a time, and a late answer leaves what was typed since', async () => {
  const { sheet, sent, answer, count, shown } = openSheet()
  count(tea, '1')
  count(tea, '2')
  sheet.type(tea, '3')
  // Refuses the 1. The line has moved on, so no failure is shown, and the 2 goes out all the same.
  await answer(new Error('Too late'))
  await answer()
  expect(shown(tea)).toEqual(['3', 'typed'])
  // The 3 was never confirmed. saveAll sends it as well and waits for its answer.
  const finished = sheet.saveAll('spring')
  await answer()
  expect(await finished).toBe(true)
  expect(sent).toEqual(['tea 1', 'tea 2', 'tea 3'])
})

test('a failed count stays as it was typed, holds up no other, and is sent again before a completion', async () => {
  // Only the date is faked: the polls in answer need real timers.
  vi.useFakeTimers({ toFake: ['Date'] })
  const pass = (minutes: number) => vi.setSystemTime(Date.now() + minutes * 60_000)
  const { sheet, sent, answer, count, shown } = openSheet()
  sheet.type(tea, '4')
  pass(2) // the field keeps the focus
  // The age counts from the typing and not from this moment, hence 2 minutes in the log.
  sheet.confirm(tea)
  count(rice, '5')
  await answer(new Error('No connection'))
  await answer()
  expect(shown(tea)).toEqual(['4', 'failed'])
  expect(failedCounts(sheet.store.getState(), 'spring')).toMatchObject([{ line: tea }])
  // The failed tea belongs to another stocktake and doesn't hold up this one.
  expect(await sheet.saveAll('autumn')).toBe(true)

  // The repeated request keeps the time of typing: 2 + 3 makes 5 minutes. The second attempt
  // follows at once and has the same age.
  pass(3)
  const first = sheet.saveAll('spring')
  await answer(new Error('No connection'))
  expect(await first).toBe(false)
  const second = sheet.saveAll('spring')
  await answer()
  expect(await second).toBe(true)
  expect(sent).toEqual(['tea 4, 2 min ago', 'rice 5', 'tea 4, 5 min ago', 'tea 4, 5 min ago'])
})

test('reloaded lines replace only the counts that were saved before they were read', async () => {
  const { sheet, answer, count, shown } = openSheet()
  const soap = lineOf('soap')
  count(tea, '1')
  count(soap, '2')
  await answer()
  await answer()
  await sheet.saveAll('spring')
  count(rice, '3')
  // Taken while the rice is still being saved, so it holds the tea and the soap only.
  const saved = sheet.savedByNow()
  await answer()
  await sheet.saveAll('spring')
  // Makes a new count for the soap, which is no longer the one in the set, so forget leaves it.
  sheet.type(soap, '4')
  sheet.forget(saved)
  // somebody else has counted the tea since
  expect([{ ...tea, countedQty: 9 }, rice, soap].map(shown)).toEqual([
    ['9', undefined],
    ['3', 'saved'],
    ['4', 'typed'],
  ])
})
