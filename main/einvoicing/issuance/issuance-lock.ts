/** Runs the task once all earlier ones have ended, however they ended. */
export type WithIssuanceLock = <Result>(task: () => Result | Promise<Result>) => Promise<Result>

/** Whoever signs, or changes the key that signs, takes this lock: the chain has one next counter. */
export function createIssuanceLock(): WithIssuanceLock {
  let queue: Promise<unknown> = Promise.resolve()
  return task => {
    const outcome = queue.then(() => task())
    queue = Promise.allSettled([outcome])
    return outcome
  }
}
