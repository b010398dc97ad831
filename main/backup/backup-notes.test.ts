import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { readNote } from './backup-notes.ts'

// as version 0.1.0 wrote it: unread, an automatic backup would count as manual, and stay when the disk gets full
const NOTE = `{
  "id": "backup-20261227-090015-5afe",
  "fileName": "backup-20261227-090015-5afe.db",
  "kind": "automatic",
  "sizeBytes": 1048576,
  "checksumSha256": "${'0'.repeat(64)}",
  "createdAt": "2026-12-27T09:00:15.000Z",
  "createdByUserId": null,
  "createdByName": null,
  "schemaVersion": "phase16"
}`

test('the note of an older version says what its backup is', () => {
  const folder = temporaryFolder()
  writeFileSync(join(folder, 'backup-20261227-090015-5afe.db.json'), NOTE)
  expect(readNote(folder, 'backup-20261227-090015-5afe.db')).toEqual(JSON.parse(NOTE))
})
