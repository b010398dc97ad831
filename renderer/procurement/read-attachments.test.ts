import { expect, test, vi } from 'vitest'
import { readAttachments } from './read-attachments.ts'

// Node has no FileReader
vi.mock(import('#renderer/ui/read-as-data-url.ts'), async original => ({
  ...(await original()),
  // The name "gone.pdf" is the signal for a file that can't be read.
  readAsDataUrl: async (file: Blob) => {
    if (file instanceof File && file.name === 'gone.pdf') throw new Error('NotFoundError')
    return `data:${file.type};base64,${btoa(await file.text())}`
  },
}))

const LARGEST = 5_242_880
/**
 * The default three bytes "xxx" encode to "eHh4".
 */
const pdf = (size = 3, name = 'a.pdf') => new File(['x'.repeat(size)], name, { type: 'application/pdf' })

test('the tenth file and one of exactly 5 MB are taken, in order, and XML is known by its name', async () => {
  // With no type and a name in capitals, the type can come only from the ending, compared without
  // regard to case.
  const xml = new File(['<a/>'], 'INVOICE.XML', { type: '' })
  expect(await readAttachments([xml, pdf(), pdf(LARGEST, 'large.pdf')], 7)).toMatchObject([
    { fileName: 'INVOICE.XML', mimeType: 'application/xml', dataBase64: 'PGEvPg==' },
    { fileName: 'a.pdf', mimeType: 'application/pdf', dataBase64: 'eHh4' },
    { fileName: 'large.pdf' },
  ])
})

// Here 8 held and 3 chosen make 11, while the test above stops at 7 and 3.
test.each([
  ['an eleventh file', [pdf(), pdf(), pdf()], 8, 'الحد الأقصى عشرة مرفقات.'],
  ['one byte too many', [pdf(), pdf(LARGEST + 1)], 0, 'الحد الأقصى للمرفق 5 ميجابايت.'],
  ['an unreadable file', [pdf(), pdf(3, 'gone.pdf')], 0, 'تعذر قراءة المرفق.'],
])('%s fails the whole choice', async (_, files, heldCount, message) => {
  await expect(readAttachments(files, heldCount)).rejects.toThrow(message)
})
