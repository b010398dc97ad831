/** The address that opens a new message to the support in the user's mail program. */
export function mailDraftAddress(recipient: string, appVersion: string, reportName: string): string {
  const body = [
    'Hello,',
    '',
    'I need help with KOLVENPOS.',
    'Please describe the problem here:',
    '',
    '',
    `(Attach the file: ${reportName} - the folder with the file has just been opened.)`,
  ]
  const subject = encodeURIComponent(`KOLVENPOS support - v${appVersion}`)
  return `mailto:${recipient}?subject=${subject}&body=${encodeURIComponent(body.join('\r\n'))}`
}
