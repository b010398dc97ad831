import { derChildren, derContent, readDer } from '#main/einvoice/index.ts'

export const contentOf = (element: Buffer): Buffer => derContent(element, readDer(element))

export const childrenOf = (element: Buffer): Buffer[] =>
  derChildren(element, readDer(element)).map(({ start, end }) => element.subarray(start, end))

/** The element at the end of a path of positions. */
export const at = (element: Buffer, ...path: number[]): Buffer =>
  path.reduce((parent, position) => {
    const child = childrenOf(parent)[position]
    if (!child) throw new Error('an element is missing')
    return child
  }, element)

/** Of a certificate or a request. */
export const signatureOf = (signed: Buffer): Buffer => contentOf(at(signed, 2)).subarray(1)
