/** Messages between the page's main world and the bridge's isolated world, over their private port. */
export type PortMessage =
  | { call: number; group: string; member: string; args: unknown[] }
  | { subscribe: number; group: string; member: string }
  | { unsubscribe: number }
  | { answer: number; value?: unknown; failure?: string }
  | { heard: number; payload: unknown }
