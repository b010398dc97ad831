/*
 * Runs exportTable against a stubbed desktop API and records what was sent, which path was saved
 * and which errors were reported. The real API wrapper sits between the two, so its checks and its
 * error texts are part of what is tested.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { createDesktopApi } from '#bridge/desktop-api.ts'
import { wireFormOf } from '#contract/error-payload.ts'
import { webFailures } from '#contract/messages/web-failures.ts'
import { exportTable, type TableExport } from './export-table.ts'

const TABLE = {
  title: 'Stock',
  fileName: 'stock',
  sections: [{ columns: [{ label: 'Name' }], rows: [['Tea']] }],
}
/**
 * Gives a function, so the rejected promise arises only when called. That lets it serve both as a
 * service answer and as a failing build.
 */
const failWith = (message: string) => () => Promise.reject(new Error(message))

// The stubbed global would otherwise leak into the next test.
afterEach(() => void vi.unstubAllGlobals())

/** Presses "Excel" on a screen whose service gives this answer. */
async function press(answer: () => Promise<unknown>, screen: Partial<TableExport> = {}) {
  const seen = { sent: [] as unknown[], saved: [] as string[], errors: [] as string[] }
  function invoke(_row: object, payload?: unknown) {
    // Recorded before answering, so a refused request counts as sent too.
    seen.sent.push(payload)
    return answer()
  }
  // Must be in place before exportTable runs, since the request goes out through this global.
  vi.stubGlobal(
    'desktopApi',
    createDesktopApi(invoke, () => () => {}),
  )
  await exportTable('xlsx', {
    build: async () => TABLE,
    ar: false,
    onSaved: path => seen.saved.push(path),
    onError: message => seen.errors.push(message),
    ...screen,
  })
  return seen
}

test("the table goes out in the pressed format and the screen's direction, and its path comes back", async () => {
  // The table asks for 'rtl' while the screen has ar false. The expected 'ltr' shows that the
  // screen's direction overrides the table's own.
  const build = async () => ({ ...TABLE, direction: 'rtl' as const })
  expect(await press(async () => ({ saved: true, filePath: '/stock.xlsx' }), { build })).toMatchObject({
    sent: [{ title: 'Stock', format: 'xlsx', direction: 'ltr' }],
    saved: ['/stock.xlsx'],
    errors: [],
  })
})

test('a cancelled dialog reports nothing, and without a table nothing is sent', async () => {
  const cancelled = async () => ({ saved: false, filePath: null })
  // One empty object in sent demands exactly one request, whatever it contains: the dialog was
  // reached, yet neither callback ran.
  expect(await press(cancelled)).toMatchObject({ sent: [{}], saved: [], errors: [] })
  expect(await press(cancelled, { build: async () => undefined })).toEqual({
    sent: [],
    saved: [],
    errors: [],
  })
})

/**
 * An error crosses the bridge as a single string; this one packs code and message, of which the
 * user should see the message.
 */
const refused = failWith(wireFormOf({ code: 'VALIDATION_FAILED', message: 'The disk is full.' }))

// The row for a table outside the limits gets the same refusal as the first, but expects another
// text: the table is turned down before that answer counts. The browser row answers in Arabic and
// expects English, because ar is false.
test.each<[string, () => Promise<unknown>, Partial<TableExport>, string | RegExp]>([
  ['a refusal', refused, {}, 'Export failed: The disk is full.'],
  ['a failed build', refused, { build: failWith('No period'), ar: true }, 'تعذّر التصدير: No period'],
  [
    'a table outside the limits',
    refused,
    { build: async () => ({ ...TABLE, title: '' }) },
    /^Export failed: A text is missing/,
  ],
  [
    'a browser',
    failWith(webFailures.closedToBrowsers.ar),
    {},
    'Export failed: This operation is not available in a browser.',
  ],
])('%s is reported with its own reason', async (_, answer, screen, message) => {
  expect(await press(answer, screen)).toMatchObject({ saved: [], errors: [expect.stringMatching(message)] })
})
