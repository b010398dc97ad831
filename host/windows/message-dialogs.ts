import type { ShownError, YesOrNo } from '../dialogs/system-dialogs.ts'
import { structure, WindowsError, wideText, windowsLibrary } from './calls.ts'
import { dialogInFront } from './in-front.ts'
import { useModernControls } from './modern-controls.ts'

const user32 = windowsLibrary('user32.dll', {
  MessageBoxW: { arguments: ['pointer', 'pointer', 'pointer', 'uint32'], return: 'int32' },
})
// its name alone: only then Windows gives the version that `useModernControls` has asked for
const controls = windowsLibrary(
  'comctl32.dll',
  { TaskDialogIndirect: { arguments: ['pointer', 'pointer', 'pointer', 'pointer'], return: 'int32' } },
  { byName: true },
)

const IS_RIGHT_TO_LEFT = /^\P{L}*\p{Script=Arabic}/u

const YES = 6
/** What closing the dialog answers. */
const CANCEL = 2
const SIZE_TO_CONTENT = 0x100_0000
const CANCELLABLE = 0x8
const RIGHT_TO_LEFT = 0x2000

/** True when the user agrees. "No" is preselected. */
export const askQuestion = dialogInFront((owner, { title, text, yes, no }: YesOrNo): boolean => {
  useModernControls()
  const buttons = structure(
    [
      ['i32', CANCEL],
      ['pointer', buttonText(no)],
      ['i32', YES],
      ['pointer', buttonText(yes)],
    ],
    1,
  )
  const flags = SIZE_TO_CONTENT | CANCELLABLE | (IS_RIGHT_TO_LEFT.test(text) ? RIGHT_TO_LEFT : 0)
  const question = structure(
    [
      // TASKDIALOGCONFIG
      ['u32', 160],
      ['pointer', owner],
      ['pointer', null],
      ['u32', flags],
      ['u32', 0], // no buttons of Windows' own
      ['pointer', wideText(title)],
      ['pointer', null],
      ['pointer', null],
      ['pointer', wideText(text)],
      ['u32', 2],
      ['pointer', buttons],
      ['i32', CANCEL],
      ['u32', 0],
      ['pointer', null],
      ['i32', 0],
      ['pointer', null],
      ['pointer', null],
      ['pointer', null],
      ['pointer', null],
      ['pointer', null],
      ['pointer', null],
      ['pointer', null],
      ['pointer', null],
      ['u32', 0],
    ],
    1,
  )
  const pressed = Buffer.alloc(4)
  const result = controls().TaskDialogIndirect(question, pressed, null, null)
  if (result !== 0) throw new WindowsError('TaskDialogIndirect', result)
  return pressed.readInt32LE() === YES
})

/** "&" would underline the next letter. */
const buttonText = (text: string): Buffer => wideText(text.replaceAll('&', '&&'))

const ERROR_ON_TOP = 0x10 | 0x1_0000 | 0x4_0000
const ALIGNED_RIGHT_TO_LEFT = 0x8_0000 | 0x10_0000

/** The plainest dialog, because it tells of a start that failed: a full disk must not keep it away. */
export const showError = dialogInFront((owner, { title, text }: ShownError): void => {
  const style = ERROR_ON_TOP | (IS_RIGHT_TO_LEFT.test(text) ? ALIGNED_RIGHT_TO_LEFT : 0)
  if (!user32().MessageBoxW(owner, wideText(text), wideText(title), style))
    throw new WindowsError('MessageBox')
})
