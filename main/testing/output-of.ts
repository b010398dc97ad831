import type { Readable } from 'node:stream'
import { text } from 'node:stream/consumers'

/**
 * All that a process writes. `text` alone would close the pipe while Node still flushes it in another thread, and after
 * some hundred processes that brings down Wine, which runs these tests as Windows.
 */
export const outputOf = (pipe: Readable): Promise<string> => text(pipe.iterator({ destroyOnReturn: false }))
