import type { z } from 'zod'

/** For tests: the first rule that a value breaks, led by the path to it; nothing when it is accepted. */
export function firstBreach(schema: z.ZodType, value: unknown): string | undefined {
  const issue = schema.safeParse(value).error?.issues[0]
  return issue && [...issue.path, issue.message].join(': ')
}
