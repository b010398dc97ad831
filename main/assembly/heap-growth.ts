import { setFlagsFromString } from 'node:v8'

/**
 * V8 enlarges its space for new objects when many of them survive. All that is loaded at the start survives, so the
 * process would stand idle with 40 MB of that space empty. Afterwards it may grow again, which keeps bulk work fast.
 */
export async function withoutHeapGrowth(start: () => Promise<void>): Promise<void> {
  setFlagsFromString('--semi-space-growth-factor=1')
  try {
    await start()
  } finally {
    setFlagsFromString('--semi-space-growth-factor=2')
  }
}
