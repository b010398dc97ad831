/** Excel keeps this name for itself. */
const RESERVED = 'history'

/** Names the sheets of one workbook in their order. Excel compares names without letter case. */
export function sheetNamer(): (heading: string) => string {
  const taken = new Set([RESERVED])
  let sheetNumber = 0
  return heading => {
    sheetNumber += 1
    const wanted = allowedName(heading) || `Sheet${sheetNumber}`
    let name = wanted
    for (let suffix = sheetNumber; taken.has(name.toLowerCase()); suffix++)
      name = `${wanted.slice(0, 25)} ${suffix}`
    taken.add(name.toLowerCase())
    return name
  }
}

/** Excel also refuses an apostrophe at either end. */
const allowedName = (heading: string): string =>
  heading
    .replace(/[\\/?*[\]:\p{Cc}]/gu, ' ')
    .slice(0, 28)
    .replace(/^[\s']+|[\s']+$/g, '')
