import type { ChildProcess } from 'node:child_process'

const running = new Set<ChildProcess>()
function endAll(): void {
  for (const child of running) child.kill()
}
process.once('exit', endAll)
// the test runner sends SIGTERM after a timeout, and then waits for every process that has inherited its output
process.once('SIGTERM', () => {
  endAll()
  process.kill(process.pid, 'SIGTERM')
})

/** For a process that a test starts: ends it with the test's own process, also after a timeout. */
export function endWithTests<Child extends ChildProcess>(child: Child): Child {
  running.add(child)
  child.once('exit', () => running.delete(child))
  return child
}
