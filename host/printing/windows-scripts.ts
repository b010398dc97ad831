// Fixed PowerShell scripts. Their values come by the environment, and their lengths are hundredths of an inch.

/** In Base64, so that the names don't depend on the console's code page. */
export const LIST_PRINTERS = `Add-Type -AssemblyName System.Drawing
  # called as a method: PowerShell swallows the errors of a property
  foreach ($name in [Drawing.Printing.PrinterSettings]::get_InstalledPrinters()) {
    [Console]::WriteLine([Convert]::ToBase64String([Text.Encoding]::UTF8.GetBytes($name)))
  }`

/**
 * The common start of both ways to choose a printer. `$copies` is kept apart from the printer's
 * settings, because `PRINT_PDF` sets the number there to 1 and repeats the pages itself: 3 pages
 * in 2 copies are 6 rounds, with the page taken modulo 3. `CHOOSE_PRINTER` overwrites it with what
 * the dialog returns. The title is read from the environment when the script runs, so quotes or
 * dollar signs in it are never parsed as PowerShell. In these template literals a plain `$name`
 * reaches PowerShell as it stands, while a dollar sign before a brace is filled in by TypeScript.
 */
const NEW_DOCUMENT = `Add-Type -AssemblyName System.Drawing
  $document = New-Object Drawing.Printing.PrintDocument
  $document.DocumentName = $env:KOLVEN_TITLE
  # the usual controller shows a progress window, which would take the keyboard from the till
  $document.PrintController = New-Object Drawing.Printing.StandardPrintController
  $copies = [int]$env:KOLVEN_COPIES`

/** Leaves `$document` and `$copies` for `PRINT_PDF`. */
export const NAMED_PRINTER = `${NEW_DOCUMENT}
  if (@([Drawing.Printing.PrinterSettings]::get_InstalledPrinters()) -notcontains $env:KOLVEN_PRINTER) {
    'missing'; exit 0
  }
  $document.PrinterSettings.PrinterName = $env:KOLVEN_PRINTER
`

/** The same, through the system's print dialog, which belongs to the window `$owner`. */
export const CHOOSE_PRINTER = `${NEW_DOCUMENT}
  $document.PrinterSettings.Copies = $copies
  $dialog = New-Object Windows.Forms.PrintDialog -Property @{ UseEXDialog = $true; AllowPrintToFile = $false }
  $dialog.Document = $document
  if ($dialog.ShowDialog($owner) -ne 'OK') { 'cancelled'; exit 0 }
  $owner.Close()
  $copies = [Math]::Max(1, [int]$document.PrinterSettings.Copies)
`

/** Leaves `$pdf` and `PictureOf`. The spooler takes no PDF, so Windows' own PDF reader draws each page. */
const OPEN_PDF = `Add-Type -AssemblyName System.Runtime.WindowsRuntime
  $null = [Windows.Storage.StorageFile, Windows.Storage, ContentType = WindowsRuntime]
  $null = [Windows.Storage.Streams.InMemoryRandomAccessStream, Windows.Storage.Streams, ContentType = WindowsRuntime]
  $null = [Windows.Data.Pdf.PdfDocument, Windows.Data.Pdf, ContentType = WindowsRuntime]
  $null = [Windows.Data.Pdf.PdfPageRenderOptions, Windows.Data.Pdf, ContentType = WindowsRuntime]
  $asTask = @{}
  foreach ($method in [System.WindowsRuntimeSystemExtensions].GetMethods()) {
    $parameters = $method.GetParameters()
    if ($method.Name -eq 'AsTask' -and $parameters.Count -eq 1) { $asTask[$parameters[0].ParameterType.Name] = $method }
  }
  function ResultOf($operation, $type) {
    $task = $asTask['IAsyncOperation\`1'].MakeGenericMethod($type).Invoke($null, @($operation))
    $task.Wait()
    $task.Result
  }
  $file = ResultOf ([Windows.Storage.StorageFile]::GetFileFromPathAsync($env:KOLVEN_FILE)) ([Windows.Storage.StorageFile])
  $pdf = ResultOf ([Windows.Data.Pdf.PdfDocument]::LoadFromFileAsync($file)) ([Windows.Data.Pdf.PdfDocument])
  function PictureOf($index, $dots) {
    $options = New-Object Windows.Data.Pdf.PdfPageRenderOptions
    $options.DestinationWidth = [uint32]$dots
    $stream = New-Object Windows.Storage.Streams.InMemoryRandomAccessStream
    $drawing = $pdf.GetPage($index).RenderToStreamAsync($stream, $options)
    $asTask['IAsyncAction'].Invoke($null, @($drawing)).Wait()
    $stream.Seek(0)
    [Drawing.Image]::FromStream([System.IO.WindowsRuntimeStreamExtensions]::AsStreamForRead($stream))
  }`

/**
 * Needs a `$document` whose printer is already chosen, since the default page and the list of
 * papers are that printer's. It leaves `$width`, `$height` and `$isRoll` for `PRINT_PDF`, which
 * scales from the sheet's full size, so the first two must not be overwritten with the paper's. On
 * a roll the length shrinks with the width: 315 by 591 on a head of 283 gives 591 * 283 / 315,
 * rounded up to 531. Rounding up keeps the end of the receipt on the paper. A sheet narrower than
 * the head keeps its own width. Where the driver lists no A4, its default paper stays.
 */
const SET_PAPER = `$width = [double]$env:KOLVEN_WIDTH
  $height = [double]$env:KOLVEN_HEIGHT
  $isRoll = $env:KOLVEN_PAPER -eq 'roll'
  $settings = $document.DefaultPageSettings
  $settings.Landscape = $false
  if ($isRoll) {
    # a roll's driver names the width of its print head, such as 72 mm for 80 mm paper
    $paperWidth = [Math]::Min($width, [double]$settings.get_PaperSize().Width)
    $paper = New-Object Drawing.Printing.PaperSize
    $paper.Width = [int]$paperWidth
    $paper.Height = [int][Math]::Ceiling($height * $paperWidth / $width)
    $paper.RawKind = 256 # a size of the user's own
    $settings.PaperSize = $paper
  } else {
    foreach ($paper in $document.PrinterSettings.PaperSizes) {
      if ($paper.Kind -eq 'A4') { $settings.PaperSize = $paper; break }
    }
  }`

/** Copies are drawn one after the other in the one job, because many receipt printers ignore their number. */
export const PRINT_PDF = `${OPEN_PDF}
  ${SET_PAPER}
  $document.PrinterSettings.Copies = 1
  $at = @{ page = 0; top = 0.0 }
  $document.add_PrintPage({
    $sheet = $args[1]
    $graphics = $sheet.Graphics
    $area = $graphics.VisibleClipBounds
    $scale = [Math]::Min(1.0, $area.Width / $width)
    if (-not $isRoll) { $scale = [Math]::Min($scale, $area.Height / $height) }
    # Windows draws no picture with a side of more than 16,384 dots
    $dots = [Math]::Min($width * $scale / 100 * [Math]::Min(300.0, [double]$graphics.DpiX), 16000 * $width / $height)
    $picture = PictureOf ($at.page % $pdf.PageCount) $dots
    $left = ($area.Width - $width * $scale) / 2
    $graphics.DrawImage($picture, [single]$left, [single](-$at.top), [single]($width * $scale), [single]($height * $scale))
    $picture.Dispose()
    # where the driver keeps a shorter page of its own, the rest goes onto the next; the last 2 mm are margin
    $at.top += $area.Height
    if ($at.top -gt $height * $scale - 8) { $at.top = 0.0; $at.page += 1 }
    $sheet.HasMorePages = $at.page -lt $pdf.PageCount * $copies
  })
  $document.Print()
  if ($at.page -lt $pdf.PageCount * $copies) { 'cancelled' } else { 'printed' }`
