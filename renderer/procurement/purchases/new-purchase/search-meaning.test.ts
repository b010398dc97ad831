/*
 * Plays each row's steps, in order, against a search meaning and compares what a user would be
 * told with what the row expects. A typed string changes the text, ⏎ enters it, and a tuple is the
 * answer to an earlier entry, so answers can arrive after further typing.
 */
import { expect, test } from 'vitest'
import { createSearchMeaning } from './search-meaning.ts'

/** What an entry has found, by the number of the entry; nothing, if there is no product. */
type Answer = [entry: number, productId?: string]

// texts are typed, and ⏎ enters them
test.each<[string, (string | Answer)[], said: string[]]>([
  ['one text after another', ['rice', '⏎', 'tea', '⏎', [0, 'rice'], [1, 'tea']], ['rice', 'tea']],
  [
    'one again, after it was found',
    ['rice', '⏎', [0, 'rice'], '', 'rice', '⏎', [1, 'rice']],
    ['rice', 'rice'],
  ],
  ['chosen twice from the list of all', ['⏎', [0, 'rice'], '⏎', [1, 'rice']], ['rice', 'rice']],
  ['Enter pressed twice', ['rice', '⏎', '⏎', [0, 'rice'], '', [1, 'rice']], ['rice']],
  ['typed once more, as no answer came', ['rice', '⏎', '', 'rice', '⏎', [0, 'rice'], [1, 'rice']], ['rice']],
  ['spelled out before the answer', ['ric', '⏎', 'rice', '⏎', [0, 'rice'], [1, 'rice']], ['rice']],
  ['spelled out after the answer', ['ric', '⏎', 'rice', [0, 'rice'], '⏎', [1, 'rice']], ['rice']],
  ['nothing found', ['rice', '⏎', 'tea', '⏎', [0], [1]], ['no 0', 'no 1']],
  ['nothing found twice', ['rice', '⏎', '⏎', [0], [1]], ['no 1']],
  ['spelled out, as there are several', ['te', '⏎', 'tea', '⏎', [0], [1, 'tea']], ['tea']],
  [
    'another product with a longer name',
    ['tea', '⏎', '', 'tea bags', '⏎', [0], [1, 'bags']],
    ['no 0', 'bags'],
  ],
  ['found only at first', ['rice', '⏎', '⏎', [0, 'rice'], '', [1]], ['rice']],
  ['the next text typed behind it', ['rice', '⏎', 'ricetea', '⏎', [0, 'rice'], [1]], ['rice', 'no 1']],
])('%s', (_, steps, said) => {
  // Made anew for each row, because it remembers texts and finds between calls.
  const meaning = createSearchMeaning()
  // An entry's position is the number that answers refer to, so in a row ⏎ has to stand before its
  // answer.
  const entries: ReturnType<typeof meaning.enter>[] = []
  const heard: string[] = []
  for (const step of steps) {
    if (step === '⏎') entries.push(meaning.enter())
    else if (typeof step === 'string') meaning.change(step)
    else {
      const [number, productId] = step
      const entry = entries[number]
      // `find` also records the product, so it is called just once for an answer. In "spelled out
      // before the answer", entry 0 finds rice and is heard; entry 1 finds it again and stays
      // silent.
      if (productId && !entry?.find(productId)) heard.push(productId)
      // In "nothing found twice", entry 1 repeats the text of entry 0 and answers for it, so only
      // "no 1" is heard.
      if (!productId && !entry?.isRepeated()) heard.push(`no ${number}`)
    }
  }
  expect(heard).toEqual(said)
})
