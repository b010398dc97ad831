/** Messages between the page's main world and the bridge's isolated world, over their private port. */
export type PortMessage =
  | { call: number; group: string; member: string; args: unknown[] }
  | { subscribe: number; group: string; member: string }
  | { unsubscribe: number }
  | { answer: number; value?: unknown; failure?: string }
  | { heard: number; payload: unknown }

/** A long answer comes as a stream of these, each as JSON: its outline, then more of the lists and texts that it left empty. */
export type AnswerPiece = { outline: unknown } | { path: string[]; more: string | unknown[] }
