import { openWithSystem } from './open-with-system.ts'
import type { System } from './system.ts'

/** The system would run a program or a script just as it shows a document. */
const VIEWABLE = /\.(pdf|png|jpe?g|webp)$/i

/** Opens a PDF file or a picture in the system's viewer; false on failure and for any other kind of file. */
export const openFile = async (system: System, path: string): Promise<boolean> =>
  system.path.isAbsolute(path) && VIEWABLE.test(path) && openWithSystem(system, path)
