/*
 * Drives the dialogs of a whole desktop host on Linux against a substitute zenity, down to the
 * exact arguments it receives. Each test works in a fresh temporary folder that is at once the
 * home, the application folder and the parent of the only PATH entry. A typical test starts a
 * dialog without awaiting it, takes it with `nextDialog`, answers it and only then awaits the
 * result; awaiting earlier would hang, as nobody would have answered.
 */
import { existsSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, test as everywhere, expect, vi } from 'vitest'
import { createDesktopHost } from '../index.ts'
import type { System } from '../system.ts'
import { thisSystem } from '../this-system.ts'
import { installTestZenity, type OpenDialog } from './test-zenity.ts'

const test = everywhere.skipIf(process.platform !== 'linux')

const filter = { name: 'PDF', extension: 'pdf' }
let home: string
let zenity: ReturnType<typeof installTestZenity>
beforeEach(() => {
  home = mkdtempSync(join(tmpdir(), 'kolven-dialogs-'))
  writeFileSync(join(home, 'package.json'), '{"version":"1.2.3"}')
  zenity = installTestZenity(join(home, 'bin'))
})
afterEach(() => {
  vi.unstubAllEnvs()
  rmSync(home, { recursive: true })
})

/**
 * PATH holds nothing but the test's own folder, so a zenity installed on the machine is never
 * started. `exit` does nothing, or a host that quits would end the test run. `changes` comes last
 * and can replace DISPLAY.
 */
function createHost(changes: NodeJS.ProcessEnv = {}) {
  const environment = { PATH: join(home, 'bin'), DISPLAY: ':0', ...changes }
  const system: System = { ...thisSystem, home, environment, exit: () => undefined as never, onSignal() {} }
  return createDesktopHost({ application: home, arguments: [], system })
}

async function nextDialog(): Promise<OpenDialog> {
  let dialog: OpenDialog | undefined
  // `??=` keeps a dialog once it is taken, so a further poll can't replace it.
  await expect.poll(() => (dialog ??= zenity.takeOpenDialog())).toBeDefined()
  return dialog as OpenDialog
}

// The last path doesn't end in ".pdf", so the suffix is added: "v1.2" becomes "v1.2.pdf". Its
// folder doesn't exist, so nothing is there to replace and no second dialog opens.
test.each([
  ['as it was typed', '/tmp/فاتورة "1" $(id) .pdf', '/tmp/فاتورة "1" $(id) .pdf'],
  ['with its extension in capitals', '/tmp/A.PDF', '/tmp/A.PDF'],
  ['with the extension that was left out', '/no-such-folder/v1.2', '/no-such-folder/v1.2.pdf'],
])('the chosen file comes back %s', async (_, typed, chosen) => {
  const saving = createHost().dialogs.saveFile({ proposed: '/tmp/--a b.pdf', filter })
  const dialog = await nextDialog()
  expect(dialog.args).toEqual([
    '--title=KOLVENPOS',
    '--file-selection',
    '--save',
    '--confirm-overwrite',
    '--filename=/tmp/--a b.pdf',
    '--file-filter=PDF | *.pdf',
  ])
  dialog.accept(typed)
  expect(await saving).toBe(chosen)
})

test('a name alone is proposed in Documents, or at home without that folder', async () => {
  const { dialogs } = createHost()
  // The order matters: the first round needs Documents to be absent, and the second creates it.
  // One host serves both, so the folder must be looked up for each dialog.
  for (const folder of [home, join(home, 'Documents')]) {
    mkdirSync(folder, { recursive: true })
    const saving = dialogs.saveFile({ proposed: 'a.pdf', filter })
    const dialog = await nextDialog()
    expect(dialog.proposed).toBe(join(folder, 'a.pdf'))
    dialog.cancel()
    expect(await saving).toBeNull()
  }
})

test.each(['accept', 'cancel'] as const)(
  'an added extension that names an existing file brings the dialog back: %s',
  async answer => {
    const existing = join(home, 'old.pdf')
    writeFileSync(existing, 'old')
    const saving = createHost().dialogs.saveFile({ proposed: 'a.pdf', filter })
    const first = await nextDialog()
    // "old" passes the dialog's own overwrite check, but completed to "old.pdf" it names the
    // existing file.
    first.accept(join(home, 'old'))
    const second = await nextDialog()
    expect(second.proposed).toBe(existing)
    second[answer]()
    expect(await saving).toBe(answer === 'accept' ? existing : null)
  },
)

test('a folder is chosen, starting inside the proposed one', async () => {
  const choosing = createHost().dialogs.chooseFolder({ title: 'Archive folder', proposed: home })
  const dialog = await nextDialog()
  expect(dialog.args).toEqual([
    '--title=Archive folder',
    '--file-selection',
    '--directory',
    `--filename=${home}/`,
  ])
  dialog.accept('/tmp/الأرشيف')
  expect(await choosing).toBe('/tmp/الأرشيف')
})

// Accepting presses the button that isn't the cancel button: with cancel button 0, accept gives 1
// and cancel gives 0.
test.each([
  [0, 'accept', 1],
  [0, 'cancel', 0],
  [1, 'accept', 0],
  [1, 'cancel', 1],
] as const)(
  'a question whose cancel button is %i answers %s with %i',
  async (cancelButton, answer, pressed) => {
    const buttons = ['إلغاء', 'نقل'] as const
    const asking = createHost().dialogs.ask({ title: 'T', message: 'M', detail: 'D', buttons, cancelButton })
    const dialog = await nextDialog()
    expect(dialog.args).toEqual(
      expect.arrayContaining([
        '--default-cancel',
        '--text=M\n\nD',
        `--cancel-label=${buttons[cancelButton]}`,
      ]),
    )
    dialog[answer]()
    expect(await asking).toBe(pressed)
  },
)

/**
 * Exit code 1 also means a cancel, so only the text on stderr tells the two apart.
 */
const neverCameUp = 'echo "Gtk-WARNING **: cannot open display: :0" >&2; exit 1'
test.each([
  ['is missing', undefined, ':0', 'noDialogProgram'],
  ['is missing, and so is the display', undefined, '', 'noDisplay'],
  ['finds no display', neverCameUp, '', 'noDisplay'],
  ["can't reach the display", neverCameUp, ':0', 'dialogFailed'],
  ['crashes', 'kill -ABRT $$', ':0', 'dialogFailed'],
  ['answers nothing', 'exit 0', ':0', 'dialogFailed'],
])('a dialog program that %s is a failure, not a cancel', async (_, script, DISPLAY, code) => {
  const program = join(home, 'bin', 'zenity')
  // Overwriting keeps the file's mode, so the new script stays executable.
  if (script) writeFileSync(program, `#!/bin/sh\n${script}\n`)
  else rmSync(program)
  const saving = createHost({ DISPLAY }).dialogs.saveFile({ proposed: 'a.pdf', filter })
  await expect(saving).rejects.toMatchObject({ name: 'HostFailure', reason: { code } })
})

test.each([
  ['C', '/C.UTF-8'],
  ['ar_SA.utf8', '/'],
])('under the locale %s the dialog gets one that can read Arabic', async (LANG, seen) => {
  vi.stubEnv('LC_ALL', undefined)
  // The slash makes the output an absolute path, which `chooseFolder` requires, and so carries
  // LC_ALL back as the chosen folder.
  writeFileSync(join(home, 'bin', 'zenity'), '#!/bin/sh\necho "/$LC_ALL"\n')
  expect(await createHost({ LANG }).dialogs.chooseFolder({ title: 'T' })).toBe(seen)
})

test('a dialog that is open when the application quits is closed, as cancelled', async () => {
  const host = createHost()
  const saving = host.dialogs.saveFile({ proposed: 'a.pdf', filter })
  // Quitting has to wait until the dialog is really open.
  const { processId } = await nextDialog()
  host.quit()
  expect(await saving).toBeNull()
  await expect.poll(() => existsSync(`/proc/${processId}`)).toBe(false)
})
