/*
 * Tests the check that turns a request's files into rows: what a good file becomes, which files
 * pass, and which refuse the whole set with which message. The cases sit close to the limits, so
 * that each one fails for a single reason.
 */
import { expect, test } from 'vitest'
import { fileOf, PNG, pdfOf } from '../test-files.ts'
import { attachmentRecords } from './attachment-records.ts'

/**
 * 5 MiB exactly is still accepted; one byte more is refused.
 */
const LARGEST = 5 * 1024 * 1024
const BADLY_ENCODED = 'ترميز المرفق غير صحيح.'
const WRONG_CONTENT = 'محتوى المرفق لا يطابق نوعه أو يحتوي XML غير مسموح.'

/**
 * Puts the text into an otherwise valid PDF input as it stands, so it can be Base64 that no
 * encoder would write.
 */
const encoded = (dataBase64: string) => ({ ...pdfOf(), dataBase64 })

test('a file keeps its data, and gets its size, its hash and a name that is no path', async () => {
  // The outer blanks go, while the slash, the backslash and the tab each become an underscore. The
  // dots may stay, since without a separator they lead nowhere.
  expect(await attachmentRecords([fileOf('application/pdf', '%PDF-', ' ../a\\فاتورة\t1.pdf ')])).toEqual([
    {
      fileName: '.._a_فاتورة_1.pdf',
      mimeType: 'application/pdf',
      sizeBytes: 5,
      dataBase64: 'JVBERi0=',
      sha256: '38523c087796e5d5dd1cf9bad1fb026781a838dd9dd2cf8af58b9f6502a46778',
    },
  ])
})

test.each([
  ['the largest PDF', pdfOf(LARGEST)],
  ['Base64 with two padding characters', pdfOf(7)],
  ['a PNG', fileOf('image/png', PNG)],
  ['a JPEG', fileOf('image/jpeg', Buffer.from([255, 216, 255]))],
  ['XML after a byte-order mark and blanks', fileOf('text/xml', '\uFEFF \r\n<a><!-- ب --></a>')],
])('%s is accepted', async (_, file) => {
  expect(await attachmentRecords([file])).toMatchObject([{ mimeType: file.mimeType }])
})

// Most of the badly encoded texts are 12 characters long, a multiple of four, so the length check
// passes and the alphabet or padding check must catch them. The UTF-16 text is caught by its zero
// bytes, as the pattern for document types doesn't match it.
test.each([
  ['a blank name', pdfOf(8, ' '), 'بيانات المرفق غير صالحة.'],
  ['one byte too many', pdfOf(LARGEST + 1), 'يجب ألا يتجاوز المرفق 5 ميجابايت.'],
  ['a line break', encoded('JVBERi14\nAAA'), BADLY_ENCODED],
  ['the alphabet of URLs', encoded('JVBERi14-_AA'), BADLY_ENCODED],
  ['three padding characters', encoded('JVBERi14A==='), BADLY_ENCODED],
  ['padding in the middle', encoded('JVBERi0=AAAA'), BADLY_ENCODED],
  ['missing padding', encoded('JVBERi0'), BADLY_ENCODED],
  ['a page sent as PDF', fileOf('application/pdf', '<html>%PDF-'), WRONG_CONTENT],
  ['a PNG sent as JPEG', fileOf('image/jpeg', PNG), WRONG_CONTENT],
  ['a PNG cut within its signature', fileOf('image/png', PNG.subarray(0, 7)), WRONG_CONTENT],
  ['text sent as XML', fileOf('text/xml', 'a<b/>'), WRONG_CONTENT],
  ['a document type', fileOf('application/xml', '<?xml version="1.0"?><!doctype a><a/>'), WRONG_CONTENT],
  ['an entity', fileOf('text/xml', '<a/><!EnTiTy b "c">'), WRONG_CONTENT],
  [
    'a document type hidden in UTF-16',
    fileOf('text/xml', Buffer.from('<!DOCTYPE a>', 'utf16le')),
    WRONG_CONTENT,
  ],
])('%s refuses the whole set', async (_, file, message) => {
  // A valid file comes first, which shows that one bad file is enough to refuse them all.
  await expect(attachmentRecords([pdfOf(), file])).rejects.toMatchObject({
    code: 'VALIDATION_FAILED',
    message,
  })
})

// Each of these files is badly encoded too, so getting the message about the count proves that the
// count is checked first.
test('eleven files are refused before any is looked at', async () => {
  await expect(attachmentRecords(Array(11).fill(encoded('?')))).rejects.toThrow(
    'الحد الأقصى عشرة مرفقات في العملية.',
  )
})
