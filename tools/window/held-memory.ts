import type { AttachedPage } from './attached-page.ts'

/** Its nodes are rows of numbers in one flat list; the first field is the type. */
interface HeapSnapshot {
  readonly snapshot: { readonly meta: { node_fields: string[]; node_types: [string[]] } }
  readonly nodes: readonly number[]
}

/**
 * The bytes of all objects and elements that a page holds, after a garbage collection. Compiled code is left out: it
 * grows while functions get hot, whatever the page does with its data.
 */
export async function heldBytes(browser: AttachedPage): Promise<number> {
  const chunks: string[] = []
  browser.on<{ chunk: string }>('HeapProfiler.addHeapSnapshotChunk', ({ chunk }) => chunks.push(chunk))
  await browser.send('HeapProfiler.collectGarbage')
  await browser.send('HeapProfiler.takeHeapSnapshot')
  await browser.send('HeapProfiler.disable') // or its ids of all objects stay in memory
  const { snapshot, nodes }: HeapSnapshot = JSON.parse(chunks.join(''))
  const { node_fields: fields, node_types: types } = snapshot.meta
  const [code, size] = [types[0].indexOf('code'), fields.indexOf('self_size')]
  let bytes = 0
  for (let row = 0; row < nodes.length; row += fields.length)
    if (nodes[row] !== code) bytes += nodes[row + size] ?? Number.NaN
  return bytes
}
