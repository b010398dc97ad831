import { wideText, windowsLibrary } from './calls.ts'
import { withDialogsInFront } from './driver-dialogs.ts'

const user32 = windowsLibrary('user32.dll', {
  MessageBoxW: { arguments: ['pointer', 'pointer', 'pointer', 'uint32'], return: 'int32' },
})

// a driver that asks something, and knows no window that its question could belong to
withDialogsInFront(() => user32().MessageBoxW(null, wideText('Which tray?'), wideText('Driver'), 0), {
  takesKeyboard: process.argv[2] === 'takes',
  onDialog: () => console.log('asks'),
})
console.log('answered')
