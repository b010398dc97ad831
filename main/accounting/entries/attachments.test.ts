/*
 * Covers the invoice files of journal entries: which are accepted, how one is attached, and how a
 * copy is written to a folder and handed to a viewer. A helper opens a shop with a recording
 * viewer and one entry in a locked period, and returns functions that attach to that entry and
 * open its file. The tests then look at the folder, the viewed paths and the audit trail.
 */
import { readdirSync, readFileSync, statSync, symlinkSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { eq } from 'drizzle-orm'
import { expect, test } from 'vitest'
import type { AttachmentInput } from '#contract/accounting-entries.ts'
import { auditLogs } from '#main/access/tables.ts'
import { isoNow } from '#main/runtime/index.ts'
import { expectPrivate } from '#main/testing/expect-private.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { auditTrail } from '#main/testing/test-audit.ts'
import { testOnLinux } from '#main/testing/test-on-linux.ts'
import { journalAttachments } from '../tables.ts'
import { invoiceOf, openEmptyBooks, PDF } from './test-entries.ts'

const LARGEST = 5 * 1024 * 1024
/**
 * The text is plain ASCII, so its length is also the size in bytes, which allows testing the limit
 * to the byte.
 */
const pdfOf = (bytes: number) => invoiceOf('application/pdf', '%PDF-'.padEnd(bytes, 'x'))
/**
 * A signature is enough here, because the check decodes only the start of a file and not the
 * picture.
 */
const PNG = Buffer.from([137, 80, 78, 71, 13, 10, 26, 10])
const JPEG = Buffer.from([255, 216, 255])
/**
 * The entry asked for doesn't exist, so this refusal means that the file itself has passed.
 */
const ACCEPTED = 'Journal entry not found.'
const WRONG_CONTENT = 'The invoice file content does not match its type.'

test('a file is checked before its entry is looked up', async () => {
  const { request } = await openEmptyBooks()
  // Exactly 5 MB passes and one byte more doesn't. For WebP the container's start isn't enough:
  // WEBP must also follow at the ninth byte, so the WAVE file and the shortened header are
  // refused. A PDF signature counts only at the very start.
  const cases: readonly [AttachmentInput, string][] = [
    [pdfOf(LARGEST), ACCEPTED],
    [pdfOf(LARGEST + 1), 'The invoice file is larger than 5 MB.'],
    [invoiceOf('image/png', PNG), ACCEPTED],
    [invoiceOf('image/jpeg', JPEG), ACCEPTED],
    [invoiceOf('image/webp', 'RIFF\0\0\0\0WEBPVP8'), ACCEPTED],
    [invoiceOf('image/webp', 'RIFF\0\0\0\0WAVE'), WRONG_CONTENT],
    [invoiceOf('image/webp', 'RIFFWEBP'), WRONG_CONTENT],
    [invoiceOf('image/png', JPEG), WRONG_CONTENT],
    [invoiceOf('application/pdf', '<!--%PDF-'), WRONG_CONTENT],
  ]
  for (const [attachment, message] of cases)
    await expect(request('accounting:attach', { entryId: 'unknown', attachment })).rejects.toThrow(message)
})

/** A shop whose viewer notes the files that it is asked to open, with an entry in a closed period. */
async function openWithViewer() {
  const viewed: string[] = []
  // push returns the new length, so the viewer notes the path and reports success in one
  // expression.
  const shop = await openEmptyBooks({ openFile: async path => viewed.push(path) > 0 })
  const { request } = shop
  const { id: entryId } = await shop.post('2027-03-01', { 5400: 1, 1110: -1 })
  // Locks the period after posting; the attaching in the tests below must work regardless.
  await request('accounting:lock-period', { through: isoNow() })
  const attach = (attachment: AttachmentInput) => request('accounting:attach', { entryId, attachment })
  const open = () => request('accounting:open-attachment', { entryId })
  const folder = join(shop.paper.host.temporaryFolder, 'KOLVENPOS-invoices')
  return { ...shop, viewed, entryId, attach, open, folder }
}

// The copy's name starts with the entry's number and ends in the extension of the file's type.
// Only the last extension is replaced, so "scan.backup.jpeg" keeps its middle part, and the slash
// becomes an underscore.
test.each([
  [invoiceOf('application/pdf', '%PDF-1', 'Invoice.PDF'), 'JE-1-Invoice.pdf'],
  [invoiceOf('image/jpeg', JPEG, 'scan.backup.jpeg'), 'JE-1-scan.backup.jpg'],
  [invoiceOf('image/png', PNG, ' فاتورة/7 '), 'JE-1-فاتورة_7.png'],
])('an invoice is attached for good, and opens as %#', async (file, copy) => {
  const { db, entryId, attach, open, viewed, folder } = await openWithViewer()
  await expect(open()).rejects.toThrow('No invoice is attached to this entry.')
  const attached = await attach(file)
  await expect(attach(PDF)).rejects.toThrow('This entry already has an invoice attached.')
  const { fileName, sizeBytes } = attached
  // One record only: the refused second file has left none.
  expect(auditTrail(db, eq(auditLogs.action, 'accounting.entry.attach'))).toEqual([
    ['accounting.entry.attach', 'JournalEntry', entryId, { fileName, sizeBytes }],
  ])

  expect(await open()).toEqual({ opened: true })
  expect(viewed).toEqual([join(folder, copy)])
  expect(readFileSync(join(folder, copy), 'base64')).toBe(file.dataBase64)
  expectPrivate(folder, join(folder, copy))
})

test('a copy that a viewer still shows is left alone; one that was changed is replaced', async () => {
  const { db, attach, open, folder } = await openWithViewer()
  await attach(PDF)
  // as if an older version had stored it
  db.transaction(tx => tx.update(journalAttachments).set({ fileName: '../../a.pdf' }).run())
  // The stored name is cleaned again on opening. "../../a.pdf" becomes ".._.._a.pdf" and so stays
  // within the folder.
  await open()
  expect(readdirSync(folder)).toEqual(['JE-1-.._.._a.pdf'])
  const copy = join(folder, 'JE-1-.._.._a.pdf')
  const { ino } = statSync(copy)
  await open()
  // The same inode means that the file wasn't swapped for a new one under a viewer that has it
  // open.
  expect(statSync(copy).ino).toBe(ino)
  writeFileSync(copy, 'changed')
  await open()
  expect(readFileSync(copy, 'utf8')).toBe('%PDF-1')
})

testOnLinux(
  "nothing is written through somebody else's link, nor at the machine of a hosted shop",
  async () => {
    const { attach, open, folder, viewed } = await openWithViewer()
    await attach(PDF)
    const elsewhere = temporaryFolder()
    // Stands where the folder for the copies would be created, so following it would write the
    // invoice elsewhere.
    symlinkSync(elsewhere, folder, 'junction')
    await expect(open()).rejects.toThrow(
      'The folder for opened invoices is a link or belongs to another user of this machine.',
    )
    expect([readdirSync(elsewhere), viewed]).toEqual([[], []])

    // Opened without a viewer. The refusal comes although the entry doesn't exist, so it precedes
    // the lookup.
    const hosted = await openEmptyBooks()
    await expect(hosted.request('accounting:open-attachment', { entryId: 'any' })).rejects.toThrow(
      'An attached invoice can only be opened in the desktop application.',
    )
  },
)
