/** What the page's world and the bridge's world tell each other over their private port. */
export type PortMessage =
  | { call: number; group: string; member: string; args: unknown[] }
  | { subscribe: number; group: string; member: string }
  | { unsubscribe: number }
  | { answer: number; value?: unknown; failure?: string }
  | { heard: number; payload: unknown }
