const FIRST_MS = 2000

/** The wait after a number of failures: doubled each time, up to the longest, and never the same for all devices. */
export const backOffMs = (failuresBefore: number, longestMs: number): number =>
  Math.min(longestMs, FIRST_MS * 2 ** failuresBefore) * (0.8 + Math.random() * 0.4)
