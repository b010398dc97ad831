/** Runs a command in mount and process namespaces that end with this process, however it ends. */
export const apart = (...command: readonly string[]): string[] => [
  ...['setpriv', '--pdeathsig', 'KILL'],
  ...['unshare', '--mount', '--pid', '--fork', '--kill-child', '--mount-proc'],
  ...command,
]
