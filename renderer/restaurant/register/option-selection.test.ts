/*
 * Replays sequences of taps on a fixed menu of option groups and checks which options end up
 * chosen and which required groups remain unfilled.
 */
import { expect, test } from 'vitest'
import { afterTap, chosenOptions, missingGroups, openingSelection, usableGroups } from './option-selection.ts'
import { linkTo } from './test-options.ts'

/**
 * The last two groups are required but appear in no row as missing, which shows that usableGroups
 * drops them.
 */
const groups = usableGroups([
  linkTo('syrup', ['mint', 'rose', 'date'], { required: true }),
  linkTo('extras', ['shot', 'foam', 'ice'], { maxSelect: 2 }),
  linkTo('size', ['-tiny', 'small', 'large'], { selectionType: 'single', required: true }),
  linkTo('milk', ['oat', 'soy'], { selectionType: 'single' }),
  linkTo('sold out', ['-cream'], { required: true }),
  linkTo('switched off', ['straw'], { required: true, isActive: false }),
])

// Each row holds a title, the tapped option ids, the expected names in order and the missing
// groups. In "shot foam shot ice" the second shot frees a place, so ice fits and foam comes first.
test.each([
  ['a required single choice starts on its first active option', '', 'small', 'syrup'],
  ['a single choice is replaced, and never emptied', 'large large oat soy soy', 'large soy', 'syrup'],
  ['a second tap takes an option back', 'mint mint', 'small', 'syrup'],
  ['without a limit all may be chosen', 'date mint rose', 'small date mint rose', ''],
  ['a full group takes no more', 'shot foam ice', 'small shot foam', 'syrup'],
  ['until one is taken back', 'shot foam shot ice', 'small foam ice', 'syrup'],
  [
    'single choices come first, then the groups as tapped',
    'ice rose oat shot',
    'small oat ice shot rose',
    '',
  ],
])('%s', (_, taps, chosen, missing) => {
  let selection = openingSelection(groups)
  for (const optionId of taps.split(' ')) {
    // Finds the group by its option, so option ids must be unique across groups; an id found in
    // none is skipped.
    const group = groups.find(({ options }) => options.some(({ id }) => id === optionId))
    if (group) selection = afterTap(selection, group, optionId)
  }
  const names = (named: readonly { name: string }[]) => named.map(({ name }) => name).join(' ')
  expect(names(chosenOptions(groups, selection, 'ltr'))).toBe(chosen)
  expect(names(missingGroups(groups, selection))).toBe(missing)
})
