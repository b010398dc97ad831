export interface XmlAttribute {
  readonly name: string
  readonly namespace: string
  readonly localName: string
  readonly value: string
}

/** Namespace names by prefix; the default namespace has the empty prefix. */
export type Namespaces = ReadonlyMap<string, string>

export interface XmlElement {
  readonly kind: 'element'
  readonly name: string
  readonly namespace: string
  readonly localName: string
  /** The namespaces that this element binds otherwise than its parent does. */
  readonly declarations: Namespaces | undefined
  readonly attributes: readonly XmlAttribute[]
  children: XmlNode[]
}

interface XmlInstruction {
  readonly kind: 'instruction'
  readonly target: string
  readonly data: string
}

/** Text stands as itself. Comments are not kept: no signature covers them. */
export type XmlNode = XmlElement | XmlInstruction | string

export interface XmlDocument {
  children: XmlNode[]
}

export const isElement = (node: XmlNode): node is XmlElement =>
  typeof node !== 'string' && node.kind === 'element'

export function textOf(node: XmlNode): string {
  if (typeof node === 'string') return node
  return isElement(node) ? node.children.map(textOf).join('') : ''
}
