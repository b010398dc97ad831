import { windowsCallback, windowsLibrary } from './calls.ts'
import { bringForward } from './in-front.ts'

const user32 = windowsLibrary('user32.dll', {
  FindWindowExW: { arguments: ['pointer', 'pointer', 'pointer', 'pointer'], return: 'pointer' },
  GetForegroundWindow: { return: 'pointer' },
  GetWindowThreadProcessId: { arguments: ['pointer', 'pointer'], return: 'uint32' },
  IsWindowVisible: { arguments: ['pointer'], return: 'int32' },
  KillTimer: { arguments: ['pointer', 'uint64'], return: 'int32' },
  SetForegroundWindow: { arguments: ['pointer'], return: 'int32' },
  SetTimer: { arguments: ['pointer', 'uint64', 'uint32', 'pointer'], return: 'uint64' },
})

/** What is gone at the second look, such as a progress bar, asks nothing and must not take the keyboard from the till. */
const LOOK_EVERY_MS = 1000

interface InFront {
  /** Otherwise the till keeps it, and whoever wants to answer clicks the dialog. */
  readonly takesKeyboard: boolean
  readonly onDialog: () => void
}

/**
 * Runs the work of a printer's driver. A dialog that it opens would lie behind the till's window, so it is brought in front
 * of that: the dialog's own message loop calls our timer. Without a dialog the timer never comes.
 */
export function withDialogsInFront<Result>(work: () => Result, { takesKeyboard, onDialog }: InFront): Result {
  const till = user32().GetForegroundWindow()
  const broughtForward = new Set<bigint>()
  let shownBefore: readonly bigint[] = []
  const onTimer = windowsCallback(
    { arguments: ['pointer', 'uint32', 'uint64', 'uint32'], return: 'void' },
    () => {
      const shown = ownWindows()
      for (const dialog of shown) {
        if (broughtForward.has(dialog) || !shownBefore.includes(dialog)) continue
        broughtForward.add(dialog)
        bringForward(dialog, takesKeyboard)
        onDialog()
      }
      shownBefore = shown
    },
  )
  const timer = user32().SetTimer(null, 0n, LOOK_EVERY_MS, onTimer)
  try {
    return work()
  } finally {
    user32().KillTimer(null, timer)
    if (broughtForward.size > 0) user32().SetForegroundWindow(till)
  }
}

/** The windows that this process shows. */
function ownWindows(): bigint[] {
  const found: bigint[] = []
  const owner = Buffer.alloc(4)
  for (let window = nextWindow(0n); window !== 0n; window = nextWindow(window)) {
    user32().GetWindowThreadProcessId(window, owner)
    if (owner.readUInt32LE() === process.pid && user32().IsWindowVisible(window)) found.push(window)
  }
  return found
}

const nextWindow = (window: bigint): bigint => user32().FindWindowExW(null, window, null, null)
