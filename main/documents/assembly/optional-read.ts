import { attempt } from '#main/runtime/index.ts'

/** Reads what a document can do without. A failure is logged and counts as absent: the customer gets a receipt. */
export const optionalRead = <Value>(subject: string, read: () => Value): Value | undefined =>
  attempt(`documents.${subject}`, read)
