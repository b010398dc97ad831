type Attributes = Readonly<Record<string, string>>

/** An element to be serialised. */
export interface Markup {
  readonly name: string
  readonly attributes: string
  readonly content: string | readonly Child[]
}

/** What is not an element is left out, so that `condition && leaf(…)` reads as it is meant. */
type Child = Markup | false | '' | undefined

const ESCAPED: Attributes = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&apos;' }

const escapeXml = (text: string): string =>
  /[&<>"']/.test(text) ? text.replace(/[&<>"']/g, character => ESCAPED[character] ?? character) : text

export const leaf = (name: string, text: string, attributes?: Attributes): Markup => ({
  name,
  attributes: attributesText(attributes),
  content: valueText(name, text),
})

export const optionalLeaf = (name: string, text: string | undefined, attributes?: Attributes): Child =>
  text && leaf(name, text, attributes)

export const element = (name: string, children: readonly Child[], attributes?: Attributes): Markup => ({
  name,
  attributes: attributesText(attributes),
  content: children,
})

/** One element a line, each level one `step` further in, with no line feed at the end. */
export function writeXml({ name, attributes, content }: Markup, indent: string, step: string): string {
  const start = `${indent}<${name}${attributes}`
  if (content.length === 0) return `${start}/>`
  if (typeof content === 'string') return `${start}>${content}</${name}>`
  const inner = indent + step
  let text = `${start}>\n`
  for (const child of content) if (child) text += `${writeXml(child, inner, step)}\n`
  return `${text}${indent}</${name}>`
}

export function attributesText(attributes: Attributes | undefined): string {
  let text = ''
  for (const name in attributes) text += ` ${name}="${valueText(name, attributes[name])}"`
  return text
}

function valueText(name: string, value: string | undefined): string {
  // invoices also arrive as JSON, where the compiler has not seen them
  if (typeof value !== 'string') throw new TypeError(`${name} has no text`)
  return escapeXml(value)
}
