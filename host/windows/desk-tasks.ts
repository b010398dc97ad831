import { readSystemAuthorities } from '../read-system-authorities.ts'
import { knownFolder } from './known-folder.ts'
import { askQuestion, showError } from './message-dialogs.ts'
import { openDocument } from './open-document.ts'
import { chooseFileToSave, chooseFolder } from './path-dialogs.ts'
import { preparePrinter } from './prepare-printer.ts'
import { printPictures } from './print-pictures.ts'
import { listPrinters } from './printers.ts'
import { revealInFolder } from './reveal-in-folder.ts'

/**
 * What is done in a process of its own, because a driver may crash there or a dialog stay open. Input and answer are
 * plain data; what a task throws reaches its caller as a message.
 */
export const deskTasks = {
  listPrinters,
  preparePrinter,
  printPictures,
  chooseFileToSave,
  chooseFolder,
  askQuestion,
  showError,
  knownFolder,
  readSystemAuthorities,
  openDocument,
  revealInFolder,
}
