/*
 * Checks both outcomes of missing files: a notice for one that the shop can do without, and a
 * refusal to start for one that it needs.
 */
import { expect, test, vi } from 'vitest'
import type { DesktopHost } from '#host/desktop-host.ts'
import { checkFiles, FilesMissing } from './missing-files.ts'

/**
 * The mock declares its parameters so that the recorded calls are typed and the text can be read
 * from them.
 */
const hostWithout = (...missing: readonly string[]) => {
  const showError = vi.fn(async (_title: string, _text: string) => {})
  const host = { missingFiles: async () => missing, showError, folders: { application: '/till/1.0.0' } }
  return { host: host as unknown as DesktopHost, showError }
}

test('a shop opens without a part of the screens, and is told', async () => {
  const { host, showError } = hostWithout('dist/screens/assets/reports.js')
  await checkFiles(host)
  // The s flag lets .* run across the line breaks between the Arabic text, the English text and
  // the file names.
  expect(showError.mock.calls[0]?.[1]).toMatch(/^بعض ملفات.*virus scanner.*reports\.js$/s)
})

test('a shop whose database might be brought up to date by half stays closed', async () => {
  const { host } = hostWithout('resources/database/migrations/20270101000000_tea/migration.sql')
  await expect(checkFiles(host)).rejects.toThrow(FilesMissing)
})
