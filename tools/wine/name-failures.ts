import type { Reporter, TestCase } from 'vitest/node'

export const TEST_FAILED = 'A test has failed: '

/** Names a failed test at once: the other reporters do so at the end, which a crash of Wine's server prevents. */
export default class NameFailures implements Reporter {
  onTestCaseResult(test: TestCase): void {
    if (test.result().state === 'failed') console.error(`\n${TEST_FAILED}${test.fullName}`)
  }
}
