// The long run: KILLS=300 npx vitest run killed-move --testTimeout=0
import { rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { expect, test, vi } from 'vitest'
import { startTestHosting } from '#main/testing/hosting/test-hosting.ts'
import { runAndKill } from '#main/testing/run-and-kill.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { openTestDatabase } from '#main/testing/test-database.ts'
import { keyring } from '#main/testing/test-keyring.ts'
import { findWorkspace } from './find-workspace.ts'
import { hasPendingCloudMigration } from './move-file.ts'

/**
 * Three rounds run by default. A round whose number is odd also loses the hosting's answer, so
 * with 3 that happens only in round 1.
 */
const KILLS = Number(process.env.KILLS ?? 3)
const CHILD = join(import.meta.dirname, 'killed-move.child.ts')

test('killed at any moment, the next start finishes the move with all that was sold, once', async () => {
  await using hosting = await startTestHosting()
  for (const [name, value] of Object.entries(hosting.environment)) vi.stubEnv(name, value)
  const folder = temporaryFolder()
  const [file, received] = [join(folder, 'shop.db'), join(temporaryFolder(), 'received.db')]
  const host = { folders: { userData: folder }, secureStorage: keyring }
  const deviceKey = () => hosting.device
  const db = openTestDatabase()
  db.execute('CREATE TABLE "Trade" ("id" INTEGER PRIMARY KEY)')
  await db.copyTo(file)

  let traded = 0
  const outcomes = new Set<string>()
  for (let kill = 0; kill < KILLS; kill++) {
    if (kill % 2) hosting.misbehave({ kind: 'lose-answer' })
    const answers = await runAndKill(CHILD, 1000, file, JSON.stringify(hosting.device))
    // The hosting answers properly again before the move is taken up below, so a failure there
    // comes from what the kill left behind.
    hosting.behave()
    // the hosting words its own refusals in capitals, such as that of a second, different snapshot
    expect(answers.filter(answer => /\([A-Z_]+\)/.test(answer))).toEqual([])
    // Summed over all rounds, because the shop's file is never reset. It is a lower bound: a kill
    // can fall after a trade is stored and before the child reports it, hence the "at least"
    // below.
    traded += answers.filter(answer => answer === 'traded').length

    // Read before findWorkspace, which finishes a pending move and so changes the answer.
    const wasPending = hasPendingCloudMigration(host)
    outcomes.add(`${answers.at(-1)}${wasPending ? ' (pending)' : ''}`)
    const url = await findWorkspace({ host, deviceKey, switchAddress: undefined })
    // No address is acceptable only where no move was pending when the child died.
    expect(url !== undefined || !wasPending).toBe(true)
    expect(tradesIn(file)).toBeGreaterThanOrEqual(traded)
    if (!url) continue
    const workspace = hosting.workspaces.find(each => each.url === url)
    writeFileSync(received, workspace?.shop.snapshot.database ?? '')
    // Equal counts show that the hosting holds every trade of the local file, none lost and none
    // doubled.
    expect(tradesIn(received)).toBe(tradesIn(file))
    // With the saved address gone, the next round can move the same shop again.
    rmSync(join(folder, 'cloud-workspace.json'))
  }
  if (process.env.KILLS) console.log(`${KILLS} kills, after ${[...outcomes].join(', ')}`)
})

function tradesIn(file: string): unknown {
  using db = new DatabaseSync(file, { readOnly: true })
  return db.prepare('SELECT count(*) AS "count" FROM "Trade"').get()?.count
}
