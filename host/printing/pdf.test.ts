/*
 * Lays out documents in a hidden browser and reads the finished PDFs back for their page sizes,
 * fonts and text. The tests share one `printing`, opened before the first and disposed after the
 * last. The crash test opens its own, because it kills the browser and then quits for good.
 */
import { once } from 'node:events'
import { readlinkSync, writeFileSync } from 'node:fs'
import { type AddressInfo, createServer } from 'node:net'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { HostFailure, type PdfLayout } from '../desktop-host.ts'
import { fontsOf, pagesOf } from './test-pdf.ts'
import { openTestPrinting, type TestPrinting, testPage } from './test-printing.ts'

let printing: TestPrinting
beforeAll(() => {
  printing = openTestPrinting()
})
afterAll(() => printing[Symbol.asyncDispose]())

/**
 * `p + p` matches only the second paragraph. Its named page forces a break, so one document yields
 * an unsized page and one of 100 by 150 mm.
 */
const TWO_SIZES = '@page small { size: 100mm 150mm } p + p { page: small }'

// In the last row both the document and the option ask for landscape: the result must stay
// 297x210, not be turned back to 210x297.
test.each<[string, string, PdfLayout, string[]]>([
  ['its own sizes, and A4 without one', TWO_SIZES, { pageSize: 'css' }, ['210x297', '100x150']],
  ['A4, whatever it asks for', TWO_SIZES, { pageSize: 'a4' }, ['210x297', '210x297']],
  ['A4 for a roll', '@page { size: 80mm auto }', { pageSize: 'a4' }, ['210x297']],
  ['A4 on its side', '', { pageSize: 'a4', landscape: true }, ['297x210']],
  ['A4 on its side without a size', '', { pageSize: 'css', landscape: true }, ['297x210']],
  ['turned only once', '@page { size: A4 landscape }', { pageSize: 'css', landscape: true }, ['297x210']],
])('a page gets %s', async (_, style, layout, sizes) => {
  const pages = pagesOf(await printing.pdfOf(testPage(style, '<p>one</p><p>two</p>'), layout))
  expect(pages.map(({ widthMm, heightMm }) => `${widthMm}x${heightMm}`)).toEqual(sizes)
})

test("page and footer are set in our typeface alone, against the page's own policy", async () => {
  const page = testPage(
    '@page { margin: 20mm } p { break-before: page }',
    'حليب milk <p><b>الإجمالي total</b>',
  )
  const footer = `<div style="font-size: 9px">تقرير <span class="pageNumber"></span>/<span class="totalPages"></span></div>`
  const pdf = await printing.pdfOf(page, { pageSize: 'css', footer })
  // The list is exact, so a fallback font for either script or for the footer's digits would show
  // up as a further name.
  expect(fontsOf(pdf)).toEqual(['IBMPlexSansArabic-Bold', 'IBMPlexSansArabic-Regular'])
  expect(pagesOf(pdf).map(({ text }) => text.match(/\d\/\d/)?.[0])).toEqual(['1/2', '2/2'])
})

test('scripts, frames, a refresh and addresses of files and sites do nothing', async () => {
  // Counts bare connections, not requests, so that a `preconnect`, which sends no request, is
  // noticed too.
  let connections = 0
  const server = createServer(socket => {
    connections++
    socket.destroy()
  }).listen(0, '127.0.0.1')
  await once(server, 'listening')
  const site = `http://127.0.0.1:${(server.address() as AddressInfo).port}/`
  const [secret, sheet] = [join(printing.temporary, 'secret.txt'), join(printing.temporary, 'secret.css')]
  writeFileSync(secret, 'secret')
  writeFileSync(sheet, 'body::after { content: "secret" }')
  const file = join(printing.temporary, 'hostile.html')
  // The closing comment has about 1.55 million characters, so the file is written in six pieces of
  // 256 KiB. The refresh comes in the first and has time to act before `end` arrives.
  writeFileSync(
    file,
    `<meta http-equiv="refresh" content="0; url=about:blank"><base href="${site}">
    <link rel="preconnect" href="${site}"><link rel="prefetch" href="${site}">
    <link rel="stylesheet" href="${pathToFileURL(sheet)}"><style>@import "${site}"; p { background: url(a) }</style>
    <p>plain</p><script>document.body.append('script')</script>
    <img src="${site}" alt="" onerror="document.body.append('handler')">
    <iframe src="${pathToFileURL(secret)}"></iframe><iframe src="${site}"></iframe><iframe srcdoc="inline"></iframe>
    <object data="${pathToFileURL(secret)}"></object><a href="${site}">link</a>
    <!-- ${'time for the refresh to strike '.repeat(50_000)} -->end`,
  )
  const pdf = await printing.pdfOf({ file })
  server.close()
  // Whatever took effect would add its own word, such as `secret`, `script`, `handler` or
  // `inline`. The link keeps its text and loses only its address.
  expect(pagesOf(pdf)).toMatchObject([{ text: 'plain link end' }])
  expect(pdf.includes(site)).toBe(false)
  expect(connections).toBe(0)
})

test.each(['html', 'file'])('a page of many megabytes arrives whole as %s, with its picture', async kind => {
  // Three million characters of padding become about four million in Base64, so this one attribute
  // is spread over some sixteen pieces.
  const picture = `<svg xmlns="http://www.w3.org/2000/svg" width="90" height="300"><!--${'x'.repeat(3e6)}-->
    <text y="20">logo</text></svg>`
  // Lazy and three metres down, the picture would stay unloaded if `endDocument` didn't make it
  // eager.
  const logo = `<img loading="lazy" style="margin-top: 3000mm" src="data:image/svg+xml;base64,${btoa(picture)}">`
  const { html } = testPage('', `first<p>${logo}</p>last`)
  const file = join(printing.temporary, 'long.html')
  writeFileSync(file, html)
  const pages = pagesOf(await printing.pdfOf(kind === 'file' ? { file } : { html }))
  // The tall margin leaves pages without text, and `text || []` drops them from the list.
  expect(pages.flatMap(({ text }) => text || []).join(' ')).toBe('first logo last')
})

test('a browser that dies fails the PDF under way and is started again, but not after the quit', async () => {
  await using own = openTestPrinting()
  // On this platform Chromium's lock is a symbolic link to the host name, a hyphen and the process
  // id. The last part is taken because a host name may contain hyphens itself.
  const browserId = () =>
    Number(
      readlinkSync(join(own.userData, 'paper', 'SingletonLock'))
        .split('-')
        .at(-1),
    )
  const page = testPage('', 'again')

  // With 1500 pages the PDF is longer than one piece, so the second `next` still needs the browser
  // that was killed.
  const pieces = own.renderPdf(testPage('p { break-after: page }', '<p>x</p>'.repeat(1500)), {
    pageSize: 'a4',
  })
  const reader = pieces[Symbol.asyncIterator]()
  await reader.next()
  process.kill(browserId(), 'SIGKILL')
  await expect(reader.next()).rejects.toEqual(new HostFailure({ code: 'notLaidOut' }))
  // The same `own` must work again: the ended browser is forgotten, and the next `openTab`
  // launches another.
  expect(pagesOf(await own.pdfOf(page))).toMatchObject([{ text: 'again' }])

  const second = browserId()
  own.quit()
  // The process ends some time after `quit` returns, hence the polling.
  await expect.poll(() => isRunning(second)).toBe(false)
  await expect(own.pdfOf(page)).rejects.toEqual(new HostFailure({ code: 'printCancelled' }))
})

function isRunning(processId: number): boolean {
  try {
    // Signal 0 is not delivered; it only tests whether the process exists, and throws if it
    // doesn't.
    return process.kill(processId, 0)
  } catch {
    return false
  }
}
