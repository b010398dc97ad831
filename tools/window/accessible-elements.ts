/*
 * Finds elements by role in the browser's accessibility tree. One query gives the names and
 * disabled states as they are at that moment; the handle that `callOn` needs is fetched by a
 * second command, only when `id()` is called.
 */
import type { AttachedPage, ElementId } from './attached-page.ts'

/** An element of the accessibility tree. */
export interface AccessibleElement {
  readonly name: string
  /**
   * A node without a `disabled` property counts as enabled.
   */
  readonly isDisabled: boolean
  id(): Promise<ElementId>
}

interface AccessibleNode {
  readonly ignored: boolean
  readonly name?: { readonly value: string }
  readonly properties?: readonly { readonly name: string; readonly value: { readonly value: unknown } }[]
  readonly backendDOMNodeId: number
}

/** All elements of a role within another element. */
export async function accessibleElements(
  page: AttachedPage,
  within: ElementId,
  role: string,
): Promise<AccessibleElement[]> {
  const query = { objectId: within, role }
  const { nodes } = await page.send<{ nodes: AccessibleNode[] }>('Accessibility.queryAXTree', query)
  return nodes
    .filter(({ ignored }) => !ignored)
    .map(({ name, properties = [], backendDOMNodeId: backendNodeId }) => ({
      name: name?.value ?? '',
      isDisabled: properties.some(({ name, value }) => name === 'disabled' && value.value === true),
      // If the node has left the document since the query, `send` turns the protocol's error into
      // `NotYet`.
      async id() {
        const { object } = await page.send<{ object: { objectId: ElementId } }>('DOM.resolveNode', {
          backendNodeId,
        })
        return object.objectId
      },
    }))
}
