/*
 * Runs a child process and collects what it writes, so that callers can wait for a text on stderr
 * or for the end with both streams.
 */
import { spawn } from 'node:child_process'
import { endWithTests } from '#main/testing/end-with-tests.ts'

/** Starts a program, to wait for its end or for a text that it logs. */
export function startLogged([program = '', ...args]: readonly string[], environment = {}) {
  const child = endWithTests(spawn(program, args, { env: { ...process.env, ...environment } }))
  let output = ''
  let log = ''
  child.stdout.on('data', text => {
    output += text
  })
  const logged = (text: string) =>
    new Promise<void>(resolve => {
      child.stderr.on('data', part => {
        log += part
        if (log.includes(text)) resolve()
      })
    })
  // `close` comes after the streams have ended, so nothing is cut off; `code` is null after a
  // signal.
  const ended = new Promise<{ code: number | null; output: string; log: string }>(resolve =>
    child.on('close', code => resolve({ code, output, log })),
  )
  // Starts collecting stderr at once, even if nobody waits for a text.
  void logged('')
  return { child, ended, logged }
}
