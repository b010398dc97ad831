import type { Tab } from './paper-browser.ts'

export type InPage<Args extends unknown[], Value> = (...args: Args) => Value | Promise<Value>

/** Runs a function of `in-page/` in the tab, with plain data in and out. */
export async function runInPage<Args extends unknown[], Value>(
  { page, step }: Tab,
  ms: number,
  work: InPage<Args, Value>,
  ...args: Args
): Promise<Value> {
  const expression = `(${work})(...${JSON.stringify(args)})`
  const evaluation = page.send('Runtime.evaluate', { expression, awaitPromise: true, returnByValue: true })
  const { result, exceptionDetails } = await step(evaluation, ms)
  if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text)
  // the protocol carries the function's result as JSON
  return result.value as Value
}
