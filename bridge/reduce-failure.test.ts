/*
 * Checks that `reduceFailure` throws the bare payload when a message ends with one, and otherwise
 * keeps the text.
 */
import { expect, test } from 'vitest'
import { reduceFailure } from './reduce-failure.ts'

/**
 * Holds a line break and inner braces, so neither may end the search early.
 */
const payload = '{"code":"VALIDATION_FAILED","message":"First line\nsecond {line}"}'

test.each([
  ['the payload alone', new Error(payload), payload],
  ['a payload behind a prefix', new Error(`Error invoking 'users:create': Error: ${payload}`), payload],
  ['a failure that is no error', `refused: ${payload}`, payload],
  ['a brace that does not close at the end', new Error('{"code": 1} and more'), '{"code": 1} and more'],
  ['plain text', new Error('No handler'), 'No handler'],
])('%s', (_, failure, text) => {
  expect(() => reduceFailure(failure)).toThrow(new Error(text))
})
