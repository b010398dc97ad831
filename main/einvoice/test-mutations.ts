import { pick, type Random } from '#main/testing/random-numbers.ts'

const LYING_LENGTHS = ['80', '81ff', '82ffff', '847fffffff', '84ffffffff', '8480000000', '85', 'ff', '00']

/** The bytes with one to three places damaged. */
export function mutateBytes(original: Uint8Array, random: Random): Buffer {
  let bytes = Buffer.from(original)
  for (let left = 1 + random(3); left > 0; left--) {
    const at = random(bytes.length + 1)
    const [removed, inserted] = pick<[number, Uint8Array]>(random, [
      [1, Buffer.of(random(256))],
      [1, Buffer.of((bytes[at] ?? 0) ^ (1 << random(8)))],
      [1, Buffer.from(pick(random, LYING_LENGTHS), 'hex')],
      [0, Buffer.of(random(256))],
      [0, bytes.subarray(at, at + random(40))],
      [random(20), Buffer.of()],
      [bytes.length, Buffer.of()],
    ])
    bytes = Buffer.concat([bytes.subarray(0, at), inserted, bytes.subarray(at + removed)])
  }
  return bytes
}

/** The text with a few characters gone, or one of the pieces put in, or both. */
export function mutateText(text: string, pieces: readonly string[], random: Random): string {
  const characters = [...text]
  characters.splice(
    random(characters.length + 1),
    pick(random, [0, 0, 1, random(12)]),
    pick(random, ['', ...pieces]),
  )
  return characters.join('')
}

const ODD_VALUES: readonly unknown[] = [
  undefined,
  null,
  true,
  0,
  -1,
  1.5,
  1e308,
  '',
  ' ',
  'x',
  '\0',
  '\ud800',
  [],
  [null],
  {},
  { toString: null },
]

/** The JSON value with one of its parts, at any depth, replaced by something odd. */
export function mutateJson(value: unknown, random: Random): unknown {
  const keys = value instanceof Object ? Object.keys(value) : []
  if (keys.length === 0 || random(8) === 0) return pick(random, ODD_VALUES)
  const copy = structuredClone(value) as Record<string, unknown>
  const key = pick(random, keys)
  copy[key] = mutateJson(copy[key], random)
  return copy
}
