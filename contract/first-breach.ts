import type { z } from 'zod'

/** For tests: the first validation error as "path: message"; undefined if the value is valid. */
export function firstBreach(schema: z.ZodType, value: unknown): string | undefined {
  const issue = schema.safeParse(value).error?.issues[0]
  return issue && [...issue.path, issue.message].join(': ')
}
