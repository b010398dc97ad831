import { powerShell, withPlainErrors } from '../powershell.ts'
import type { Command, System } from '../system.ts'
import { DECLINED, type DialogProgram } from './dialog-program.ts'

/** Windows' own dialogs, shown by PowerShell. */
export function windowsDialogs(system: System): DialogProgram {
  const { path } = system
  // PowerShell's own exit code for an error would read as a cancel
  const command = (script: string, environment: Record<string, string>): Command =>
    powerShell(system, withPlainErrors(inFront(script)), { environment })
  return {
    saveFile: ({ title = '', proposed, filter }) =>
      command(SAVE_FILE, {
        KOLVEN_TITLE: title,
        KOLVEN_FOLDER: path.isAbsolute(proposed) ? path.dirname(proposed) : '',
        KOLVEN_NAME: path.basename(proposed),
        KOLVEN_FILTER: filter ? `${filter.name} (*.${filter.extension})|*.${filter.extension}` : '',
        KOLVEN_EXTENSION: filter?.extension ?? '',
      }),
    chooseFolder: ({ title, proposed = '' }) =>
      command(CHOOSE_FOLDER, { KOLVEN_TITLE: title, KOLVEN_FOLDER: proposed }),
    ask: ({ title, text, yes, no }) =>
      command(ASK, {
        KOLVEN_TITLE: title,
        KOLVEN_TEXT: text,
        KOLVEN_YES: yes,
        KOLVEN_NO: no,
        KOLVEN_RIGHT_TO_LEFT: /^\P{L}*\p{Script=Arabic}/u.test(text) ? 'Yes' : 'No',
      }),
    showError: (title, text) => command(SHOW_ERROR, { KOLVEN_TITLE: title, KOLVEN_TEXT: text }),
    pathIn: output => Buffer.from(output.trim(), 'base64').toString(),
  }
}

/** A background process can't take the foreground, so the dialog belongs to an unseen window that stays on top. */
export const inFront = (script: string): string => `Add-Type -AssemblyName System.Windows.Forms
  [Windows.Forms.Application]::EnableVisualStyles()
  $owner = New-Object Windows.Forms.Form -Property @{
    TopMost = $true; ShowInTaskbar = $false; Opacity = 0; StartPosition = 'CenterScreen'
  }
  $owner.Show()
  $owner.Activate()
  ${script}`

const SHOW = `if ($dialog.ShowDialog($owner) -ne 'OK') { exit ${DECLINED} }`

/** In Base64, so that the path doesn't depend on the console's code page. */
const writePath = (value: string): string =>
  `[Convert]::ToBase64String([Text.Encoding]::UTF8.GetBytes(${value}))`

const SAVE_FILE = `$dialog = New-Object Windows.Forms.SaveFileDialog
  $dialog.Title = $env:KOLVEN_TITLE
  $dialog.InitialDirectory = $env:KOLVEN_FOLDER
  $dialog.FileName = $env:KOLVEN_NAME
  $dialog.Filter = $env:KOLVEN_FILTER
  $dialog.DefaultExt = $env:KOLVEN_EXTENSION
  $dialog.OverwritePrompt = $true
  ${SHOW}
  ${writePath('$dialog.FileName')}`

const CHOOSE_FOLDER = `$dialog = New-Object Windows.Forms.FolderBrowserDialog
  $dialog.Description = $env:KOLVEN_TITLE
  $dialog.SelectedPath = $env:KOLVEN_FOLDER
  $dialog.ShowNewFolderButton = $true
  ${SHOW}
  ${writePath('$dialog.SelectedPath')}`

/** A form of our own: the buttons of a message box can't be renamed. */
const ASK = `$dialog = New-Object Windows.Forms.Form -Property @{
    Text = $env:KOLVEN_TITLE; Font = [Drawing.SystemFonts]::MessageBoxFont
    RightToLeft = $env:KOLVEN_RIGHT_TO_LEFT; RightToLeftLayout = $true
    FormBorderStyle = 'FixedDialog'; MinimizeBox = $false; MaximizeBox = $false; TopMost = $true
    StartPosition = 'CenterScreen'; AutoSize = $true; AutoSizeMode = 'GrowAndShrink'
  }
  $text = New-Object Windows.Forms.Label -Property @{
    Text = $env:KOLVEN_TEXT; UseMnemonic = $false; AutoSize = $true
    MaximumSize = (New-Object Drawing.Size 480, 0); Margin = (New-Object Windows.Forms.Padding 16)
  }
  $yes = New-Object Windows.Forms.Button -Property @{
    Text = $env:KOLVEN_YES; DialogResult = 'OK'; UseMnemonic = $false; AutoSize = $true
  }
  $no = New-Object Windows.Forms.Button -Property @{
    Text = $env:KOLVEN_NO; DialogResult = 'Cancel'; UseMnemonic = $false; AutoSize = $true
  }
  $buttons = New-Object Windows.Forms.FlowLayoutPanel -Property @{
    AutoSize = $true; WrapContents = $false; Anchor = 'Right'; Margin = (New-Object Windows.Forms.Padding 12)
  }
  $buttons.Controls.AddRange(@($no, $yes))
  $rows = New-Object Windows.Forms.FlowLayoutPanel -Property @{
    AutoSize = $true; WrapContents = $false; FlowDirection = 'TopDown'
  }
  $rows.Controls.AddRange(@($text, $buttons))
  $dialog.Controls.Add($rows)
  $dialog.AcceptButton = $no
  $dialog.CancelButton = $no
  ${SHOW}`

const SHOW_ERROR = `[void][Windows.Forms.MessageBox]::Show($owner, $env:KOLVEN_TEXT, $env:KOLVEN_TITLE, 'OK', 'Error')`
