/*
 * Resolves the prefixes of a start tag. A scope is a chain of maps, the innermost first, and an
 * element that declares nothing new shares the scope around it. The tag's declarations are
 * gathered before its names are resolved, because they apply to the whole tag, even to attributes
 * written ahead of them.
 */
import type { Namespaces, XmlAttribute, XmlElement } from './xml-document.ts'

const XML_NAMESPACE = 'http://www.w3.org/XML/1998/namespace'
const NO_ATTRIBUTES: readonly XmlAttribute[] = []

export type WrittenAttribute = readonly [name: string, value: string]

/** The prefixes in force at an element: its own declarations, then those around it. */
export interface Scope {
  readonly declared: Namespaces
  readonly outer?: Scope
}

/**
 * Binding the empty prefix to no namespace lets names without a prefix resolve where no default is
 * declared.
 */
export const DOCUMENT_SCOPE: Scope = {
  declared: new Map([
    ['', ''],
    ['xml', XML_NAMESPACE],
  ]),
}

export const scopeWithin = (declarations: Namespaces | undefined, outer: Scope): Scope =>
  declarations ? { declared: declarations, outer } : outer

/** The element of a start tag, with every prefix looked up. */
export function resolveElement(name: string, written: readonly WrittenAttribute[], outer: Scope): XmlElement {
  const declarations = written.length > 0 ? declarationsIn(written, outer) : undefined
  const scope = scopeWithin(declarations, outer)
  const attributes = written.length > 0 ? attributesIn(written, scope) : NO_ATTRIBUTES
  return {
    kind: 'element',
    name,
    namespace: namespaceOf(name, scope),
    localName: localNameOf(name),
    declarations,
    attributes,
    children: [],
  }
}

/**
 * Without a colon indexOf gives -1, so the slice starts at 0 and keeps the whole name.
 */
const localNameOf = (name: string): string => name.slice(name.indexOf(':') + 1)

const isDeclaration = (name: string): boolean => name === 'xmlns' || name.startsWith('xmlns:')

function declarationsIn(written: readonly WrittenAttribute[], outer: Scope): Namespaces | undefined {
  let declarations: Map<string, string> | undefined
  for (const [name, value] of written) {
    if (!isDeclaration(name)) continue
    // The default declaration, xmlns, is shorter than the slice's start and yields the empty
    // prefix.
    const prefix = name.slice('xmlns:'.length)
    // An empty value may only undo the default namespace. The prefix xml and its namespace belong
    // to each other alone, so either one with another partner is refused.
    if ((prefix && !value) || prefix === 'xmlns' || (prefix === 'xml') !== (value === XML_NAMESPACE))
      throw new SyntaxError(`${name} is not a possible declaration`)
    // A binding already in force is dropped here, which is why canonical output doesn't repeat it.
    if (lookUp(prefix, outer) === value) continue
    declarations ??= new Map()
    declarations.set(prefix, value)
  }
  return declarations
}

/**
 * Declarations are checked for repetition too but not returned. This is what catches a prefix
 * declared twice in one tag, which declarationsIn lets through.
 */
function attributesIn(written: readonly WrittenAttribute[], scope: Scope): XmlAttribute[] {
  const attributes: XmlAttribute[] = []
  const seen = written.length > 1 ? new Set<string>() : undefined
  for (const [name, value] of written) {
    const declares = isDeclaration(name)
    // The default namespace doesn't apply to attributes, so one without a prefix has none.
    const namespace = !declares && name.includes(':') ? namespaceOf(name, scope) : ''
    const localName = localNameOf(name)
    // With a and b bound to the same namespace, a:id and b:id are the same attribute and are
    // refused.
    const identity = namespace ? `${namespace} ${localName}` : name
    if (seen?.has(identity)) throw new SyntaxError(`attribute ${name} is repeated`)
    seen?.add(identity)
    if (!declares) attributes.push({ name, namespace, localName, value })
  }
  return attributes
}

function namespaceOf(name: string, scope: Scope): string {
  const namespace = lookUp(name.slice(0, Math.max(name.indexOf(':'), 0)), scope)
  if (namespace === undefined) throw new SyntaxError(`the prefix of ${name} is not declared`)
  return namespace
}

/**
 * The ?? matters: an inner xmlns="" binds the empty string, which must end the search and not fall
 * through to an outer default.
 */
const lookUp = (prefix: string, scope: Scope | undefined): string | undefined =>
  scope && (scope.declared.get(prefix) ?? lookUp(prefix, scope.outer))
