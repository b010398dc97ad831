import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { attachBarcodeWedge } from './wedge-reader.ts'

// just as much of a page as the reader touches; the stories run it in the real window
class FakeElement extends EventTarget {}
class FakeSelect extends FakeElement {}
class FakeInput extends FakeElement {
  id = ''
  type = 'text'
  value = ''
  isConnected = true
  selectionStart = null
  selectionEnd = null
  setSelectionRange() {}
}
const PLACES = {
  body: () => new FakeElement(),
  checkbox: () => Object.assign(new FakeInput(), { type: 'checkbox' }),
  select: () => new FakeSelect(),
  search: () => Object.assign(new FakeInput(), { value: 'mil' }),
  barcode: () => Object.assign(new FakeInput(), { id: 'barcode' }),
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('HTMLElement', FakeElement)
  vi.stubGlobal('HTMLInputElement', FakeInput)
  vi.stubGlobal('HTMLSelectElement', FakeSelect)
  vi.stubGlobal('HTMLTextAreaElement', class {})
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

/** A key, a key with its flags, or a pause in milliseconds. */
type Step = string | Partial<KeyboardEvent> | number
const slowly = (text: string, gapMs: number): Step[] => [...text].flatMap(key => [key, gapMs])

/** Strikes the keys 5 ms apart. `heard` lists those that reach the screen's own handlers. */
function strike(place: keyof typeof PLACES, steps: readonly Step[], prefix = '') {
  const target = PLACES[place]()
  const reports: string[] = []
  const heard: string[] = []
  attachBarcodeWedge(target as Window, {
    barcodeFieldId: 'barcode',
    prefix,
    onScan: code => reports.push(code),
    onReject: reason => reports.push(reason),
  })
  target.addEventListener('keydown', event => heard.push((event as KeyboardEvent).key))
  for (const step of steps) {
    vi.advanceTimersByTime(typeof step === 'number' ? step : 5)
    if (typeof step === 'number') continue
    const stroke = { key: '', code: '', ...(typeof step === 'string' ? { key: step } : step) }
    const event = Object.assign(new Event('keydown', { cancelable: true }), stroke)
    Object.defineProperty(event, 'timeStamp', { value: performance.now() })
    const isTyped = target.dispatchEvent(event) && stroke.key.length === 1
    if (isTyped && target instanceof FakeInput) target.value += stroke.key
  }
  return { reports, heard: heard.join(' '), text: target instanceof FakeInput ? target.value : undefined }
}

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
  [
    'Enter belongs to the field',
    'barcode',
    [...'123', 'Enter', 150],
    [],
    { text: '123', heard: '1 2 3 Enter' },
  ],
  ['Tab reports the field', 'barcode', [...'123', 'Tab'], ['123'], { heard: '1 2 3' }],
  ['silence reports the field', 'barcode', ['9', 200, ...'123456', 150], ['9123456'], {}],
  ['Arabic digits at any speed', 'barcode', [...slowly('٤٠٦', 300), 'Tab'], [], { text: '406' }],
  ['its keys are its own', 'select', [...'123456', 'Enter'], [], { heard: '1 2 3 4 5 6 Enter' }],
])('%s (%s)', (_, place, steps, reports, others) =>
  expect(strike(place, steps)).toMatchObject({ reports, ...others }),
)

test("the scanner's prefix is no part of the code", () =>
  expect(strike('body', [...'PFX 12345', 'Enter'], 'PFX').reports).toEqual(['12345']))
