/*
 * Writes a parsed document in its canonical form, the same text for documents that differ only in
 * such things as attribute order or quotes. It walks the tree once and relies on the parser having
 * resolved references and dropped repeated namespace declarations. Top-level nodes are joined by a
 * line feed because the parser keeps no white space between them.
 */
import {
  isElement,
  type XmlAttribute,
  type XmlDocument,
  type XmlElement,
  type XmlNode,
} from './xml-document.ts'

const REFERENCES: Readonly<Record<string, string>> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  '\t': '&#x9;',
  '\n': '&#xA;',
  '\r': '&#xD;',
}
/**
 * A carriage return can still be here if it was written as a character reference; plain ones
 * became line feeds in parsing.
 */
const IN_TEXT = /[&<>\r]/g
const IN_ATTRIBUTE = /[&<"\t\n\r]/g

/** Inclusive Canonical XML without comments; for a whole document, versions 1.0 and 1.1 agree. */
export const canonicalizeDocument = (document: XmlDocument): string =>
  document.children.map(canonicalNode).join('\n')

function canonicalNode(node: XmlNode): string {
  if (typeof node === 'string') return escaped(node, IN_TEXT)
  if (!isElement(node)) return node.data ? `<?${node.target} ${node.data}?>` : `<?${node.target}?>`
  let text = `<${node.name}${declarationsOf(node)}${attributesOf(node)}>`
  for (const child of node.children) text += canonicalNode(child)
  return `${text}</${node.name}>`
}

/**
 * The default namespace comes first, because its empty prefix sorts before the others.
 */
function declarationsOf({ declarations }: XmlElement): string {
  if (!declarations) return ''
  return [...declarations]
    .sort(([one], [other]) => byCodePoints(one, other))
    .map(([prefix, value]) => attributeText(prefix ? `xmlns:${prefix}` : 'xmlns', value))
    .join('')
}

/**
 * Sorts a copy, by namespace and then local name, so attributes without a prefix lead.
 */
function attributesOf({ attributes }: XmlElement): string {
  let text = ''
  for (const { name, value } of attributes.length > 1 ? attributes.toSorted(byName) : attributes)
    text += attributeText(name, value)
  return text
}

const byName = (one: XmlAttribute, other: XmlAttribute): number =>
  byCodePoints(one.namespace, other.namespace) || byCodePoints(one.localName, other.localName)

const byCodePoints = (one: string, other: string): number => Number(one > other) - Number(one < other)

const attributeText = (name: string, value: string): string => ` ${name}="${escaped(value, IN_ATTRIBUTE)}"`

/**
 * search ignores the lastIndex of these shared global patterns, which test would carry from one
 * call to the next.
 */
const escaped = (text: string, special: RegExp): string =>
  text.search(special) < 0 ? text : text.replace(special, character => REFERENCES[character] ?? character)
