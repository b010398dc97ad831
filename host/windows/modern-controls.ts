/*
 * Writes a manifest to a temporary folder, makes an activation context from it and activates that
 * for the calling thread. It has to run before the thread first loads comctl32.dll by name, as
 * `askQuestion` does, since the active context decides which version that name gives.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { structure, WindowsError, wideText, windowsLibrary } from './calls.ts'

const kernel32 = windowsLibrary('kernel32.dll', {
  ActivateActCtx: { arguments: ['pointer', 'pointer'], return: 'int32' },
  CreateActCtxW: { arguments: ['pointer'], return: 'pointer' },
})

const MANIFEST = `<?xml version="1.0" encoding="UTF-8" standalone="yes"?>
<assembly xmlns="urn:schemas-microsoft-com:asm.v1" manifestVersion="1.0">
  <dependency><dependentAssembly><assemblyIdentity type="win32" name="Microsoft.Windows.Common-Controls"
    version="6.0.0.0" processorArchitecture="*" publicKeyToken="6595b64144ccf1df" language="*"/>
  </dependentAssembly></dependency>
</assembly>`

/** From here on this thread gets today's buttons and dialogs. Windows takes that wish only from a file. */
export function useModernControls(): void {
  const folder = mkdtempSync(join(tmpdir(), 'kolvenpos-'))
  try {
    const file = join(folder, 'controls.manifest')
    writeFileSync(file, MANIFEST)
    const context = kernel32().CreateActCtxW(
      structure([
        // ACTCTXW
        ['u32', 56],
        ['u32', 0],
        ['pointer', wideText(file)],
        ['u32', 0],
        ['pointer', null],
        ['pointer', null],
        ['pointer', null],
        ['pointer', null],
      ]),
    )
    // A failure here is the handle with all bits set, not null, so a plain test for zero would
    // miss it.
    if (context === 0xffff_ffff_ffff_ffffn) throw new WindowsError('CreateActCtx')
    // The eight bytes receive the cookie for a later deactivation.
    if (!kernel32().ActivateActCtx(context, Buffer.alloc(8))) throw new WindowsError('ActivateActCtx')
  } finally {
    // The context has been made from the file by now; after a failure the folder goes too.
    rmSync(folder, { recursive: true, force: true })
  }
}
