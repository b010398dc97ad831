/*
 * Checks the HTML that the host is asked to print. Each test sends a real export request through a
 * test shop and takes the first rendered page. Small helpers then cut the markup into tables, rows
 * and cells, so that the tests can compare plain texts. They cover how cells are written, how wide
 * and long tables are split, the company's band and the escaping of text.
 */
import { expect, test } from 'vitest'
import type { ExportTable } from '#contract/table-export.ts'
import { companyProfiles } from '#main/documents/tables.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { gridSection, SALES, testTable } from './test-table.ts'

type Profile = Partial<typeof companyProfiles.$inferInsert>

/** The page that the host is asked to print. */
async function exportPage(changes: Partial<ExportTable>, profile: Profile = { name: 'Nakheel' }) {
  const { db, request, paper } = await openTestShop()
  // The profile is spread after the null, so a case that brings an address keeps it, and the
  // others show none.
  db.transaction(
    tx =>
      void tx
        .update(companyProfiles)
        .set({ address: null, ...profile })
        .run(),
  )
  await request('export:table', { ...testTable(changes), format: 'pdf' })
  const [page] = paper.rendered
  if (!page) throw new Error('No page was rendered')
  return page
}

/**
 * The tag may be a pattern: "t[hd]" finds both kinds of cell, but not a thead, since a space or
 * the closing bracket must follow. A match ends at the first closing tag, so an element nested in
 * its own kind would be cut short.
 */
const contentsOf = (tag: string, html: string): string[] =>
  [...html.matchAll(new RegExp(`<${tag}(?: [^>]*)?>(.*?)</${tag}>`, 'gs'))].map(([, content = '']) => content)
const rowsOf = (html: string) => contentsOf('tr', html).map(row => contentsOf('t[hd]', row))

test('only amounts are grouped, a missing cell is empty, and a section without rows says so', async () => {
  // The amount -0.004 rounds to 0.00 and loses its minus sign. The number in the date column stays
  // ungrouped, and the short row is filled up with empty cells.
  const rows = [...SALES.rows, ['Milk', null, 1.5, -0.004], ['Cups', 20_270_201]]
  const { html } = await exportPage({
    direction: 'rtl',
    sections: [{ ...SALES, rows, footer: ['Sum', null, null, -12_000.5] }, gridSection(2, 0)],
  })
  expect(html).toContain('<html lang="ar" dir="rtl">')
  expect(rowsOf(html)).toEqual([
    ['Product', 'Day', 'Units', 'Total'],
    ['Tea', '2027-02-01', '1200', '12,000.50'],
    ['Milk', '', '1.5', '0.00'],
    ['Cups', '20270201', '', ''],
    ['Sum', '', '', '-12,000.50'],
    ['C1', 'C2'],
    ['لا توجد بيانات'],
  ])
})

// Six columns fit upright, and seven or eight need landscape. Nine are split: the first seven,
// then the first column again with the other two, so that each row can still be recognised. With
// 13, the second part is C1 with C8 to C13.
test.each([
  [6, false, [], ['C1 C2 C3 C4 C5 C6']],
  [7, true, [], ['C1 C2 C3 C4 C5 C6 C7']],
  [8, true, [], ['C1 C2 C3 C4 C5 C6 C7 C8']],
  [9, true, ['Sales (1)', 'Sales (2)'], ['C1 C2 C3 C4 C5 C6 C7', 'C1 C8 C9']],
  [13, true, ['Sales (1)', 'Sales (2)'], ['C1 C2 C3 C4 C5 C6 C7', 'C1 C8 C9 C10 C11 C12 C13']],
])('%i columns: landscape is %s, with the parts %j', async (columns, isLandscape, headings, parts) => {
  // The second generated row serves as the totals, which must be split in the same way as the
  // rows.
  const {
    rows: [row = [], footer],
    ...section
  } = gridSection(columns, 2)
  const { html, landscape } = await exportPage({ sections: [{ ...section, rows: [row], footer }] })
  expect([landscape, html.includes('size: A4 landscape')]).toEqual([isLandscape, isLandscape])
  expect(contentsOf('h2', html)).toEqual(headings)
  // Each line of labels stands for three rows: "C1 C8 C9" also expects "R1C1 R1C8 R1C9" and "R2C1
  // R2C8 R2C9".
  expect(rowsOf(html).map(cells => cells.join(' '))).toEqual(
    parts.flatMap(labels => [labels, labels.replaceAll('C', 'R1C'), labels.replaceAll('C', 'R2C')]),
  )
})

test('a long table starts anew under its labels, loses no row and has its totals once', async () => {
  // Exactly two tables of 1,000 rows, which also shows that no empty third one is begun.
  const section = { ...gridSection(1, 2000), footer: ['Sum'] }
  const { html } = await exportPage({ sections: [section] })
  expect(contentsOf('table', html).map(rowsOf)).toEqual([
    [['C1'], ...section.rows.slice(0, 1000)],
    [['C1'], ...section.rows.slice(1000), ['Sum']],
  ])
})

// The legal name only steps in for an empty name. A logo without a type is left out, and one that
// is already a data URL keeps its own type.
test.each<[Profile, string]>([
  [{ name: '', legalName: 'Nakheel LLC' }, 'Nakheel LLC'],
  [
    {
      name: 'Nakheel',
      legalName: 'Other',
      vatNumber: '3003',
      crNumber: '1010',
      address: 'Olaya',
      city: 'Riyadh',
    },
    'Nakheel VAT no.: 3003 · CR no.: 1010 · Olaya، Riyadh',
  ],
  [{ name: 'N', logoData: 'AAAA' }, 'N'],
  [{ name: 'N', logoData: 'AAAA', logoMimeType: 'image/png' }, 'N data:image/png;base64,AAAA'],
  [
    { name: 'N', logoData: 'data:image/gif;base64,BB', logoMimeType: 'image/png' },
    'N data:image/gif;base64,BB',
  ],
])('the band of %j', async (profile, text) => {
  const [band = ''] = contentsOf('header', (await exportPage({}, profile)).html)
  // The image is swapped for its source first, because the next step turns every run of tags and
  // white space into one space.
  const shown = band.replace(/<img src="(.*?)".*?>/, '$1').replace(/(?:<.*?>|\s)+/g, ' ')
  expect(shown.trim()).toBe(text)
})

test('no text becomes markup, in the page or in its footer', async () => {
  // The quote could end an attribute, and the bracket could open a tag. The entity at the end must
  // be escaped once more, or readers would see another text than was typed.
  const text = '"><marquee>&lt;'
  // One column of each kind, as text cells are written by another branch than the rest.
  const columns = (['text', 'money', 'number', 'date'] as const).map(kind => ({ label: text, kind }))
  const row = columns.map(() => text)
  const { html, footer } = await exportPage(
    { title: text, subtitle: text, sections: [{ heading: text, columns, rows: [row], footer: row }] },
    { name: text, vatNumber: text, crNumber: text, address: text, logoData: text, logoMimeType: text },
  )
  for (const markup of [html, footer]) {
    expect(markup).not.toContain('<marquee')
    expect(markup).toContain('&quot;&gt;&lt;marquee&gt;&amp;lt;')
  }
})
