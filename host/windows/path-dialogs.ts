import { structure, textIn, wideText, windowsCallback, windowsLibrary } from './calls.ts'
import { showCommonDialog } from './common-dialog.ts'
import { dialogInFront } from './in-front.ts'

interface FileToSave {
  readonly title: string | undefined
  /** Empty for the folder that was used last. */
  readonly folder: string
  readonly name: string
  readonly filter: { readonly name: string; readonly extension: string } | undefined
}

/** In characters: the longest path that Windows knows. */
const LONGEST_PATH = 32_768
/** The dialogs themselves still open no longer one; such a proposal is left out. */
const LONGEST_FOLDER = 247

const folderToOpen = (folder = ''): Buffer | null =>
  folder !== '' && folder.length <= LONGEST_FOLDER ? wideText(folder) : null

const ASK_BEFORE_REPLACING = 0x2
const HIDE_READ_ONLY = 0x4
const EXISTING_FOLDER = 0x800
const EXPLORER_STYLE = 0x8_0000

/** Windows adds a missing extension before it asks about replacing a file, but promises no more than three letters. */
const addedExtension = (filter: FileToSave['filter']): Buffer | null =>
  filter && filter.extension.length <= 3 ? wideText(filter.extension) : null

/** The chosen path, or null when the user cancelled. A longer extension may still be missing. */
export const chooseFileToSave = dialogInFront(
  (owner, { title, folder, name, filter }: FileToSave): string | null => {
    const file = Buffer.alloc(LONGEST_PATH * 2)
    wideText(name).copy(file)
    const filters = filter && [`${filter.name} (*.${filter.extension})`, `*.${filter.extension}`]
    const request = structure([
      // OPENFILENAMEW
      ['u32', 152],
      ['pointer', owner],
      ['pointer', null],
      ['pointer', filters ? Buffer.concat([...filters.map(wideText), Buffer.alloc(2)]) : null],
      ['pointer', null],
      ['u32', 0],
      ['u32', filter ? 1 : 0],
      ['pointer', file],
      ['u32', LONGEST_PATH],
      ['pointer', null],
      ['u32', 0],
      ['pointer', folderToOpen(folder)],
      ['pointer', title ? wideText(title) : null],
      ['u32', ASK_BEFORE_REPLACING | HIDE_READ_ONLY | EXISTING_FOLDER | EXPLORER_STYLE],
      ['u16', 0],
      ['u16', 0],
      ['pointer', addedExtension(filter)],
      ['pointer', null],
      ['pointer', null],
      ['pointer', null],
      ['pointer', null],
      ['u32', 0],
      ['u32', 0],
    ])
    return showCommonDialog('GetSaveFileNameW', request) ? textIn(file) : null
  },
)

const shell32 = windowsLibrary('shell32.dll', {
  SHBrowseForFolderW: { arguments: ['pointer'], return: 'pointer' },
  SHGetPathFromIDListEx: { arguments: ['pointer', 'pointer', 'uint32', 'int32'], return: 'int32' },
})
const ole32 = windowsLibrary('ole32.dll', { CoTaskMemFree: { arguments: ['pointer'], return: 'void' } })
const user32 = windowsLibrary('user32.dll', {
  SendMessageW: { arguments: ['pointer', 'uint32', 'int64', 'pointer'], return: 'int64' },
})

interface FolderToChoose {
  /** Stands above the folders. */
  readonly title: string
  readonly proposed: string | undefined
}

const FOLDERS_OF_THE_DISK = 0x1
const RESIZABLE_WITH_NEW_FOLDER = 0x40
const IS_SHOWN = 1
const SELECT_FOLDER = 0x467

/** The chosen folder, or null when the user cancelled. */
export const chooseFolder = dialogInFront((owner, { title, proposed }: FolderToChoose): string | null => {
  const name = Buffer.alloc(LONGEST_PATH * 2)
  const folder = folderToOpen(proposed)
  const onEvent = windowsCallback(
    { arguments: ['pointer', 'uint32', 'pointer', 'pointer'], return: 'int32' },
    (dialog, event) => {
      if (event === IS_SHOWN && folder) user32().SendMessageW(dialog, SELECT_FOLDER, 1n, folder)
      return 0
    },
  )
  const chosen = shell32().SHBrowseForFolderW(
    structure([
      // BROWSEINFOW
      ['pointer', owner],
      ['pointer', null],
      ['pointer', name],
      ['pointer', wideText(title)],
      ['u32', FOLDERS_OF_THE_DISK | RESIZABLE_WITH_NEW_FOLDER],
      ['pointer', onEvent],
      ['pointer', null],
      ['i32', 0],
    ]),
  )
  if (chosen === 0n) return null
  try {
    if (!shell32().SHGetPathFromIDListEx(chosen, name, LONGEST_PATH, 0))
      throw new Error('That is no folder of the disk.')
    return textIn(name)
  } finally {
    ole32().CoTaskMemFree(chosen)
  }
})
