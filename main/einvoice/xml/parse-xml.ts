/*
 * Parses XML in a single pass by recursive descent, with a position that moves forward through the
 * text. document handles what surrounds the root, markup tells elements, instructions, CDATA and
 * comments apart, and element and content call each other by way of markup for nesting. Names are
 * resolved as each start tag ends, so its scope is ready before its children are read. A refusal
 * is thrown as a SyntaxError, which parseXML turns into a failed Result.
 */
import { XMLProcessingError } from '../errors.ts'
import { type Result, resultOf } from '../result.ts'
import {
  DOCUMENT_SCOPE,
  resolveElement,
  type Scope,
  scopeWithin,
  type WrittenAttribute,
} from './namespace-scope.ts'
import { assertXmlCharacters, resolveReferences } from './references.ts'
import { isElement, type XmlDocument, type XmlElement, type XmlNode } from './xml-document.ts'

/**
 * Bounds the recursion. The root has depth 0, so 201 nested elements pass and the next one is
 * refused.
 */
const DEEPEST = 200

/**
 * Carriage returns are missing because the constructor has already replaced them.
 */
const BLANK = '[ \\t\\n]'
const EQUALS = `${BLANK}*=${BLANK}*`
const PLAIN_NAME = '[A-Za-z_][\\w.-]*'
const NAME = `${PLAIN_NAME}(?::${PLAIN_NAME})?`
const setting = (name: string, value: string) => `${BLANK}+${name}${EQUALS}(?:"${value}"|'${value}')`
/**
 * A sticky pattern matches only at its lastIndex. These are shared by all readers, so lastIndex
 * must be set before each use.
 */
const sticky = (pattern: string) => new RegExp(pattern, 'y')

/**
 * The whole declaration is optional, so this matches even when it is absent. One with another
 * version or encoding stays unread and is then refused, as INSTRUCTION_TARGET doesn't accept xml
 * as a target.
 */
const DECLARATION = sticky(
  `\ufeff?(?:<\\?xml${setting('version', '1\\.0')}(?:${setting('encoding', '[Uu][Tt][Ff]-8')})?` +
    `(?:${setting('standalone', '(?:yes|no)')})?${BLANK}*\\?>)?`,
)
const BLANKS = sticky(`${BLANK}*`)
const TAG_NAME = sticky(NAME)
const ATTRIBUTE = sticky(`${BLANK}+(${NAME})${EQUALS}(?:"([^"<]*)"|'([^'<]*)')`)
const INSTRUCTION_TARGET = sticky(`(?![Xx][Mm][Ll][ \\t\\n?])${PLAIN_NAME}(?:${BLANK}+|(?=\\?>))`)

/**
 * Reads XML 1.0 with namespaces, strictly: what is not well formed is refused, and so are document types,
 * which could define entities, and names beyond ASCII, which UBL doesn't have.
 */
export const parseXML = (text: string): Result<XmlDocument, XMLProcessingError> =>
  resultOf(
    () => new XmlReader(text).document(),
    reason => new XMLProcessingError(`XML parsing failed: ${reason}`, 'parseXML'),
  )

class XmlReader {
  readonly #text: string
  #at = 0

  constructor(text: string) {
    assertXmlCharacters(text)
    // XML counts each of these line ends as one line feed, so positions in error messages refer to
    // the text after this change.
    this.#text = text.includes('\r') ? text.replace(/\r\n?/g, '\n') : text
  }

  document(): XmlDocument {
    const children: XmlNode[] = []
    this.#skip(DECLARATION)
    // BLANKS also matches nothing at all, so the skip succeeds each time and the length ends the
    // loop.
    while (this.#skip(BLANKS) && this.#at < this.#text.length) {
      // CDATA is text as well, so it is refused here before markup would accept it.
      if (this.#text[this.#at] !== '<' || this.#sees('<![')) this.#refuse('text outside the root element')
      this.#markup(children, DOCUMENT_SCOPE, 0)
    }
    const roots = children.filter(isElement).length
    if (roots !== 1) throw new SyntaxError(roots === 0 ? 'no root element' : 'more than one root element')
    return { children }
  }

  /**
   * Expects to stand at a "<". Comments add no node, so the text before and after one becomes two
   * separate strings.
   */
  #markup(siblings: XmlNode[], scope: Scope, depth: number): void {
    const second = this.#text[this.#at + 1]
    if (second !== '!' && second !== '?') siblings.push(this.#element(scope, depth))
    else if (this.#take('<?')) {
      const target = this.#match(INSTRUCTION_TARGET, 'malformed processing instruction').trimEnd()
      siblings.push({ kind: 'instruction', target, data: this.#until('?>') })
    } else if (this.#take('<![CDATA[')) siblings.push(this.#until(']]>'))
    else if (this.#take('<!--')) {
      // Stops at the first double hyphen, which must be the end of the comment.
      this.#until('--')
      if (!this.#take('>')) this.#refuse('"--" inside a comment')
    } else this.#refuse('a document type or other declaration')
  }

  #element(outer: Scope, depth: number): XmlElement {
    if (depth > DEEPEST) this.#refuse('elements nested too deeply')
    this.#at++
    const name = this.#match(TAG_NAME, 'malformed start tag')
    const element = resolveElement(name, this.#attributes(), outer)
    if (!this.#closeTag()) {
      if (this.#take('/>')) return element
      this.#refuse(`malformed start tag of ${name}`)
    }
    // Fills the array that resolveElement created, and stops just after the "</" of the end tag.
    this.#content(element.children, scopeWithin(element.declarations, outer), depth + 1)
    // After <a>, the end tag </ab> passes the name check, but closeTag then meets the b and
    // refuses it.
    if (!this.#take(name) || !this.#closeTag()) this.#refuse(`the end tag of ${name} is missing`)
    return element
  }

  #attributes(): WrittenAttribute[] {
    const attributes: WrittenAttribute[] = []
    // Ends at the first thing that is no attribute and leaves it to the caller. Attributes with no
    // blank between them are refused in this way.
    while (this.#text[this.#at] !== '>') {
      ATTRIBUTE.lastIndex = this.#at
      const found = ATTRIBUTE.exec(this.#text)
      if (!found) break
      this.#at = ATTRIBUTE.lastIndex
      const value = found[2] ?? found[3] ?? ''
      // Plain tabs and line feeds become spaces before references are resolved, so a line feed
      // written as &#10; survives.
      attributes.push([found[1] ?? '', resolveReferences(value.replace(/[\t\n]/g, ' '))])
    }
    return attributes
  }

  /** Reads up to the name in the end tag. */
  #content(children: XmlNode[], scope: Scope, depth: number): void {
    for (;;) {
      const next = this.#text.indexOf('<', this.#at)
      if (next < 0) this.#refuse('the text ends inside an element')
      if (next > this.#at) {
        const text = this.#text.slice(this.#at, next)
        if (text.includes(']]>')) this.#refuse('"]]>" in a text')
        children.push(resolveReferences(text))
      }
      this.#at = next
      if (this.#text[next + 1] === '/') break
      this.#markup(children, scope, depth)
    }
    this.#at += 2
  }

  /**
   * Even when it returns false it has moved past the blanks, and element relies on that to find
   * "/>" in <a />.
   */
  #closeTag(): boolean {
    if (this.#text[this.#at] !== '>') this.#skip(BLANKS)
    if (this.#text[this.#at] !== '>') return false
    this.#at++
    return true
  }

  #sees(literal: string): boolean {
    return this.#text.startsWith(literal, this.#at)
  }

  #take(literal: string): boolean {
    const found = this.#sees(literal)
    if (found) this.#at += literal.length
    return found
  }

  /**
   * A failed match leaves the position where it was.
   */
  #skip(pattern: RegExp): boolean {
    pattern.lastIndex = this.#at
    const found = pattern.test(this.#text)
    if (found) this.#at = pattern.lastIndex
    return found
  }

  /**
   * Returns all that matched, including blanks at the end, hence the trimEnd on an instruction's
   * target.
   */
  #match(pattern: RegExp, otherwise: string): string {
    const start = this.#at
    if (!this.#skip(pattern)) this.#refuse(otherwise)
    return this.#text.slice(start, this.#at)
  }

  /**
   * Returns what comes before the end mark and moves past it.
   */
  #until(end: string): string {
    const start = this.#at
    const found = this.#text.indexOf(end, start)
    if (found < 0) this.#refuse(`"${end}" is missing`)
    this.#at = found + end.length
    return this.#text.slice(start, found)
  }

  #refuse(problem: string): never {
    throw new SyntaxError(`${problem} at character ${this.#at}`)
  }
}
