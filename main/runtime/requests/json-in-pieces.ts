/** In characters: about a millisecond of writing. */
const PIECE_LENGTH = 100_000

/** The JSON text of plain data, each piece written only when it is asked for. */
export function* jsonInPieces(value: unknown): Generator<string> {
  let piece = ''
  for (const text of textsOf(value)) {
    piece += text
    if (piece.length < PIECE_LENGTH) continue
    yield piece
    piece = ''
  }
  yield piece
}

const isNested = (value: unknown): value is object => typeof value === 'object' && value !== null
const isLongText = (value: unknown): value is string =>
  typeof value === 'string' && value.length > PIECE_LENGTH

/** What holds no list, record or long text, such as a table's row, is written at once. */
function* textsOf(value: unknown): Generator<string> {
  if (isLongText(value)) {
    yield '"'
    for (let from = 0; from < value.length; from += PIECE_LENGTH)
      yield JSON.stringify(value.slice(from, from + PIECE_LENGTH)).slice(1, -1)
    yield '"'
  } else if (!isNested(value) || !Object.values(value).some(field => isNested(field) || isLongText(field)))
    yield JSON.stringify(value ?? null)
  else if (Array.isArray(value)) {
    for (const [index, item] of value.entries()) {
      yield index === 0 ? '[' : ','
      yield* textsOf(item)
    }
    yield ']'
  } else {
    const fields = Object.entries(value).filter(([, field]) => field !== undefined)
    for (const [index, [name, field]] of fields.entries()) {
      yield `${index === 0 ? '{' : ','}${JSON.stringify(name)}:`
      yield* textsOf(field)
    }
    yield '}'
  }
}
