/*
 * Plays keystrokes to `attachBarcodeWedge` on fake elements, and checks what it reports, which
 * keys get past it and what text is left. The tables pair a place with steps. `strike` attaches a
 * reader and passes the steps to `strikeKeys`, which also plays the browser: it types a key, or
 * acts on it, only if no listener has cancelled it. The clock is fake and moves only with the
 * steps, so the gaps between keys are exact. The element classes are stubbed before each test,
 * because the fakes have to pass for real elements.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { attachBarcodeWedge } from './wedge-reader.ts'

// just as much of a page as the reader touches; the stories run it in the real window
class FakeElement extends EventTarget {
  role = ''
  dataset = {}
  /**
   * Null says that nothing around the element matches, whatever the selector. The dialog test puts
   * its own answer in place.
   */
  closest(): FakeElement | null {
    return null
  }
}
class FakeSelect extends FakeElement {
  value = 'cash'
  /**
   * As in a real page, the search starts at the element itself.
   */
  override closest() {
    return this
  }
}
class FakeInput extends FakeElement {
  id = ''
  type = 'text'
  value = ''
  isConnected = true
  /**
   * Null is what browsers give for input types without a text selection, such as number fields.
   */
  selectionStart = null
  selectionEnd = null
  setSelectionRange() {}
  select() {}
}
/**
 * Functions rather than elements, so that each case starts with its own text and listeners.
 */
const PLACES = {
  body: () => new FakeElement(),
  checkbox: () => Object.assign(new FakeInput(), { type: 'checkbox' }),
  select: () => new FakeSelect(),
  search: () => Object.assign(new FakeInput(), { value: 'mil' }),
  barcode: () => Object.assign(new FakeInput(), { id: 'barcode' }),
  amount: () => Object.assign(new FakeInput(), { value: '50' }),
  lookUp: () => Object.assign(new FakeInput(), { type: 'search' }),
  // `dataset.keepsScan` is how the DOM presents the attribute `data-keeps-scan`.
  sku: () => Object.assign(new FakeInput(), { dataset: { keepsScan: '' } }),
  menu: () => Object.assign(new FakeElement(), { role: 'menuitem' }),
}

beforeEach(() => {
  vi.useFakeTimers()
  // Makes `instanceof` work on the fakes. The textarea is a class that none of them extends, so
  // that such a check is false instead of failing on an undefined name.
  vi.stubGlobal('HTMLElement', FakeElement)
  vi.stubGlobal('HTMLInputElement', FakeInput)
  vi.stubGlobal('HTMLSelectElement', FakeSelect)
  vi.stubGlobal('HTMLTextAreaElement', class {})
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

/**
 * One element plays both the window that the reader listens on and the target of the keys.
 */
const windowOf = (element: EventTarget) => element as Window

/** A key, a key with its flags, or a pause in milliseconds. */
type Step = string | Partial<KeyboardEvent> | number
/**
 * Each key itself takes another 5 ms, so a gap of 70 puts the keys 75 ms apart.
 */
const slowly = (text: string, gapMs: number): Step[] => [...text].flatMap(key => [key, gapMs])

/** Strikes the keys 5 ms apart. `heard` lists those that reach the screen's own handlers. */
function strike(place: keyof typeof PLACES, steps: readonly Step[], prefix = '') {
  const target = PLACES[place]()
  const reports: string[] = []
  attachBarcodeWedge(windowOf(target), {
    barcodeFieldId: 'barcode',
    prefix,
    // Codes and reasons for rejection share one list, which also checks their order.
    onScan: code => reports.push(code),
    onReject: reason => reports.push(reason),
  })
  return { reports, ...strikeKeys(target, steps) }
}

function strikeKeys(target: FakeElement, steps: readonly Step[]) {
  // A key can be heard and still not act: in the case "a code", the first Enter reaches the
  // handlers, but its default is cancelled, so only the second is in `acted`.
  const heard: string[] = []
  const acted: string[] = []
  // Added after the reader's listener, so a key that the reader stops is missing here.
  target.addEventListener('keydown', event => heard.push((event as KeyboardEvent).key))
  for (const step of steps) {
    // A pause moves the clock too, which can set off the reader's idle timer before the next key.
    vi.advanceTimersByTime(typeof step === 'number' ? step : 5)
    if (typeof step === 'number') continue
    const stroke = { key: '', code: '', ...(typeof step === 'string' ? { key: step } : step) }
    // Without `cancelable`, `preventDefault` would do nothing and every key would seem to get
    // through.
    const event = Object.assign(new Event('keydown', { cancelable: true }), stroke)
    // `timeStamp` is a getter without a setter, so it can't be assigned with the other properties.
    // The reader has to see times from the same fake clock as its timers.
    Object.defineProperty(event, 'timeStamp', { value: performance.now() })
    // False means that a listener has cancelled the key, so the browser's own part is skipped.
    if (!target.dispatchEvent(event)) continue
    // Named keys such as Enter are noted, while single characters are typed. On the select, "b"
    // picks "bank", as browsers do by first letter: the scan "b-123" has to leave it at "cash".
    if (stroke.key.length > 1) acted.push(stroke.key)
    else if (target instanceof FakeInput) target.value += stroke.key
    else if (target instanceof FakeSelect && stroke.key === 'b') target.value = 'bank'
  }
  const text = target instanceof FakeInput || target instanceof FakeSelect ? target.value : undefined
  return { heard: heard.join(' '), text, acted: acted.join(' ') }
}

// The object at the end of a row lists only what matters to that case; the rest isn't compared.
// Speed is judged by the average gap, at most 50 ms, with Enter counted in. In "a roll of three
// keys" the letters come at 5, 50 and 95 ms, fast enough by themselves, but Enter follows at 240:
// (240 - 5) / 3 is about 78 ms, so the text stays and nothing is reported.
test.each<[string, keyof typeof PLACES, Step[], string[], object]>([
  ['a scan reaches no shortcut', 'body', [...'A-12-D3', 'Enter'], ['A-12-D3'], { heard: 'A' }],
  ['a scan does not tick', 'checkbox', [...'123', 'Tab'], ['123'], { heard: '1' }],
  ['two scans in a row', 'body', [...'111', 'Enter', ...'222', 'Enter'], ['111', '222'], {}],
  ['speed does not matter', 'body', [...slowly('123', 120), 'Enter'], ['123'], {}],
  ['two keys are no scan', 'body', [...'12', 'Enter'], [], { heard: '1 Enter' }],
  ['quantity keys are no scan', 'body', [...'+------', 'Enter'], [], { heard: '+ - - - - - - Enter' }],
  ['a long code', 'body', [...'1'.repeat(65), 'Enter'], ['too-long'], {}],
  ['a foreign sign', 'body', [...'12/34', 'Enter'], ['unsupported-characters'], {}],
  ['an editing key ends a burst', 'body', [...'123', 'Backspace', ...'45', 'Enter'], [], {}],
  [
    'Shift, Ctrl strokes, held keys and composition are no part of a code',
    'body',
    [
      '1',
      'Shift',
      { key: 'v', ctrlKey: true },
      { key: '1', repeat: true },
      { key: 'x', isComposing: true },
      ...'23',
      'Enter',
    ],
    ['123'],
    {},
  ],
  ['silence ends six keys', 'body', [...'123456', 150], ['123456'], {}],
  ['silence drops five keys', 'body', [...'12345', 150, 'Enter'], [], { heard: '1 Enter' }],
  [
    'a late Enter is swallowed once',
    'body',
    [...'123456', 450, 'Enter', 'Enter'],
    ['123456'],
    { heard: '1 Enter' },
  ],
  ['a much later Enter is a press', 'body', [...'123456', 750, 'Enter'], ['123456'], { heard: '1 Enter' }],
  ['the field gets its text back', 'search', [...'AB1', 'Enter'], ['AB1'], { text: 'mil', heard: 'A B 1' }],
  ['also after silence', 'search', [...'AB12CD', 150], ['AB12CD'], { text: 'mil' }],
  ['also after a rejection', 'search', [...'12/34', 'Enter'], ['unsupported-characters'], { text: 'mil' }],
  ['what was typed before a scan stays', 'search', ['k', 200, ...'123', 'Enter'], ['123'], { text: 'milk' }],
  ['a fast typist', 'search', [...slowly('abc', 70), 'Enter'], [], { text: 'milabc', heard: 'a b c Enter' }],
  ['Enter reports the field', 'barcode', [...'123', 'Enter', 150], ['123'], { heard: '1 2 3' }],
  ['Tab reports the field', 'barcode', [...'123', 'Tab'], ['123'], { heard: '1 2 3' }],
  [
    'the Enter of a typist belongs to the field',
    'barcode',
    [...slowly('123', 90), 'Enter'],
    [],
    { text: '123', heard: '1 2 3 Enter' },
  ],
  ['silence reports the field', 'barcode', ['9', 200, ...'123456', 150], ['9123456'], {}],
  ['Arabic digits at any speed', 'barcode', [...slowly('٤٠٦', 300), 'Tab'], [], { text: '406' }],
  ['a roll of three keys', 'search', [...slowly('abc', 40), 100, 'Enter'], [], { text: 'milabc' }],
  ['a scan on a choice', 'select', [...'b-123', 'Enter'], ['b-123'], { text: 'cash', acted: '' }],
  ['a scan that a field keeps', 'sku', [...'MUG-1', 'Enter'], [], { text: 'MUG-1' }],
])('%s (%s)', (_, place, steps, reports, others) =>
  expect(strike(place, steps)).toMatchObject({ reports, ...others }),
)

// The space after the prefix goes as well.
test("the scanner's prefix is no part of the code", () =>
  expect(strike('body', [...'PFX 12345', 'Enter'], 'PFX').reports).toEqual(['12345']))

// what a form is left with, and the keys that the browser acts on, as it does when Enter sends the form
test.each<[string, keyof typeof PLACES, Step[], object]>([
  ['a scan', 'amount', [...'62810007', 'Enter'], { text: '50', acted: '' }],
  ['a scan without Enter', 'amount', [...'62810007', 150], { text: '50' }],
  ['a scan on a button', 'body', [...'62810007', 'Enter'], { acted: '' }],
  ['a scan on a menu', 'menu', [...'62810007', 'Enter'], { acted: '' }],
  [
    'letters that find an item',
    'menu',
    [...slowly('ref', 90), 'Enter'],
    { heard: 'r e f Enter', acted: 'Enter' },
  ],
  ['a typed amount', 'amount', [...slowly('٢٠٠', 80), 'Enter'], { text: '50٢٠٠', acted: 'Enter' }],
  ['a held key', 'amount', ['0', ...Array(9).fill({ key: '0', repeat: true }), 'Enter'], { acted: 'Enter' }],
  ['a look-up', 'lookUp', [...'62810007', 'Enter'], { text: '62810007', acted: 'Enter' }],
  [
    'a code',
    'sku',
    [...'MUG-1', 'Enter', 'Enter'],
    { text: 'MUG-1', heard: 'M U G - 1 Enter Enter', acted: 'Enter' },
  ],
  ['the next code', 'sku', [...'62810007', 'Enter', 900, ...'62810014', 'Enter'], { text: '62810014' }],
  ['a code after typing', 'sku', ['A', 900, ...'62810014', 'Enter'], { text: 'A' }],
  ['a code whose Enter is late', 'sku', [...'MUG-12', 300, 'Enter'], { text: 'MUG-12', acted: '' }],
])('in a form: %s (%s)', (_, place, steps, left) => {
  const target = PLACES[place]()
  // No barcode field is named here, so what a field keeps depends on its being a search or on its
  // `data-keeps-scan`.
  attachBarcodeWedge(windowOf(target), { leavesSearches: true, onScan: () => {} })
  expect(strikeKeys(target, steps)).toMatchObject(left)
})

test.each<[string, Step[], end: Step]>([
  ['a scan', [...'62810007'], 'Enter'],
  ['a scan without Enter', [...'62810007'], 150],
  ['a typed letter', ['k'], 150],
  ['a typed letter that is taken back', ['k'], 'Backspace'],
])('says when keys that may be a scan are over (%s)', async (_, steps, end) => {
  const field = PLACES.amount()
  const isOver = vi.fn()
  // `onKeys` receives a promise that settles when the keys are over, whether they turned out to be
  // a scan or not.
  attachBarcodeWedge(windowOf(field), { onKeys: over => void over.then(isOver), onScan: () => {} })
  strikeKeys(field, steps)
  // Moves no time, but lets waiting promise callbacks run, so a promise that settled too early
  // would show in the next line.
  await vi.advanceTimersByTimeAsync(0)
  expect(isOver).not.toHaveBeenCalled()
  strikeKeys(field, [end])
  await vi.advanceTimersByTimeAsync(0)
  expect(isOver).toHaveBeenCalledOnce()
})

test.each([
  ['in a dialog', true, ['form']],
  ['elsewhere', false, ['page']],
])("a reader that leaves dialogs doesn't read in one (%s)", (_, isInDialog, expected) => {
  const field = PLACES.amount()
  // Answers for any selector, so the field counts as inside a dialog or as outside one.
  field.closest = () => (isInDialog ? field : null)
  const reports: string[] = []
  attachBarcodeWedge(windowOf(field), { onScan: () => reports.push('form') })
  // Attached last, this reader would normally be the one that reads. In a dialog it stands back,
  // and the earlier one gets the scan.
  attachBarcodeWedge(windowOf(field), { leavesDialogs: true, onScan: () => reports.push('page') })
  expect(strikeKeys(field, [...'62810007', 'Enter'])).toMatchObject({ text: '50' })
  expect(reports).toEqual(expected)
})

test('only the latest reader of a page reads, until it is detached', () => {
  const page = PLACES.amount()
  const reports: string[] = []
  attachBarcodeWedge(windowOf(page), { onScan: () => {} })
  // The minimum of 6 tells the readers apart: "123" is too short for this one and stays as typed
  // text, though the first reader, with its minimum of 3, would have taken it.
  const detach = attachBarcodeWedge(windowOf(page), { minLength: 6, onScan: code => reports.push(code) })
  expect(strikeKeys(page, [...'123', 'Enter', ...'123456', 'Enter'])).toMatchObject({ text: '50123' })
  detach()
  // The first reader is at work again: the scan leaves no text and its Enter does nothing, yet the
  // detached reader reports no second code.
  expect(strikeKeys(page, [...'123456', 'Enter'])).toMatchObject({ text: '50123', acted: '' })
  expect(reports).toEqual(['123456'])
})
