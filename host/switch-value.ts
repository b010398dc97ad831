/** The value of a switch of the command line, such as `--user-data-dir=<folder>`. */
export function switchValue(args: readonly string[], name: string): string | undefined {
  const value = args.find(arg => arg.startsWith(`${name}=`))?.slice(name.length + 1)
  return value || undefined
}
