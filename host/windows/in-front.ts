import { WindowsError, wideText, windowsLibrary } from './calls.ts'

const user32 = windowsLibrary('user32.dll', {
  AttachThreadInput: { arguments: ['uint32', 'uint32', 'int32'], return: 'int32' },
  CreateWindowExW: {
    arguments: [
      ...(['uint32', 'pointer', 'pointer', 'uint32', 'int32', 'int32', 'int32', 'int32'] as const),
      ...(['pointer', 'pointer', 'pointer', 'pointer'] as const),
    ],
    return: 'pointer',
  },
  GetForegroundWindow: { return: 'pointer' },
  GetSystemMetrics: { arguments: ['int32'], return: 'int32' },
  GetWindowThreadProcessId: { arguments: ['pointer', 'pointer'], return: 'uint32' },
  SetForegroundWindow: { arguments: ['pointer'], return: 'int32' },
  SetProcessDPIAware: { return: 'int32' },
  SetWindowPos: {
    arguments: ['pointer', 'pointer', 'int32', 'int32', 'int32', 'int32', 'uint32'],
    return: 'int32',
  },
})
const kernel32 = windowsLibrary('kernel32.dll', {
  GetCurrentThreadId: { return: 'uint32' },
})
const ole32 = windowsLibrary('ole32.dll', { OleInitialize: { arguments: ['pointer'], return: 'int32' } })

const TOPMOST_TOOL_WINDOW = 0x8 | 0x80
const VISIBLE_POPUP = 0x9000_0000
const SCREEN_WIDTH = 0
const SCREEN_HEIGHT = 1

/**
 * Makes a dialog that lies in front of everything. Then the keyboard goes back to where it was, or the next scan would
 * reach nothing.
 */
export const dialogInFront =
  <Input, Answer>(show: (owner: bigint, input: Input) => Answer) =>
  (input: Input): Answer => {
    const till = user32().GetForegroundWindow()
    try {
      return show(ownerInFront(), input)
    } finally {
      user32().SetForegroundWindow(till)
    }
  }

/**
 * An unseen window that stays on top and has the keyboard, because the till's own window belongs to the browser and must
 * go on working.
 */
export function ownerInFront(): bigint {
  user32().SetProcessDPIAware() // or the dialog is blurred on a fine screen
  ole32().OleInitialize(null)
  // Windows opens some dialogs at its corner
  const [left = 0, top = 0] = [SCREEN_WIDTH, SCREEN_HEIGHT].map(side => user32().GetSystemMetrics(side) >> 3)
  const position = [left, top, 0, 0] as const
  const owner = user32().CreateWindowExW(
    TOPMOST_TOOL_WINDOW,
    wideText('Static'),
    wideText('KOLVENPOS'),
    VISIBLE_POPUP,
    ...position,
    ...([null, null, null, null] as const),
  )
  if (!owner) throw new WindowsError('CreateWindowEx')
  takeKeyboard(owner)
  return owner
}

const ABOVE_ALL = 0xffff_ffff_ffff_ffffn
const SAME_PLACE_AND_SIZE = 0x1 | 0x2
const KEEP_INACTIVE = 0x10

/** For a dialog that somebody else has opened in this process. */
export function bringForward(dialog: bigint, takesKeyboard: boolean): void {
  user32().SetWindowPos(dialog, ABOVE_ALL, 0, 0, 0, 0, SAME_PLACE_AND_SIZE | KEEP_INACTIVE)
  if (takesKeyboard) takeKeyboard(dialog)
}

/** Windows lets only the process in the foreground give the keyboard away, so we join that one for a moment. */
function takeKeyboard(window: bigint): void {
  user32().SetForegroundWindow(window)
  // joining another program for nothing can block both
  if (user32().GetForegroundWindow() === window) return
  const own = kernel32().GetCurrentThreadId()
  const foreground = user32().GetWindowThreadProcessId(user32().GetForegroundWindow(), null)
  const isJoined =
    foreground !== 0 && foreground !== own && user32().AttachThreadInput(own, foreground, 1) !== 0
  user32().SetForegroundWindow(window)
  if (isJoined) user32().AttachThreadInput(own, foreground, 0)
}
