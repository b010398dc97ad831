import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { HostWindow, WindowOptions } from './desktop-host.ts'
import { createDesktopHost } from './index.ts'

/** A host in a temporary folder, which `remove` deletes. */
export function createTestHost() {
  const application = mkdtempSync(join(tmpdir(), 'kolven-host-'))
  writeFileSync(join(application, 'package.json'), '{"version":"1.2.3"}')
  const host = createDesktopHost({ application, arguments: [] })
  return { host, remove: () => rmSync(application, { recursive: true, force: true, maxRetries: 5 }) }
}

export const address = 'https://app.kolvenpos.localhost/'

const bridgeScript = `hostWindow.expose('desktopApi', {
  test: {
    ask: (...payload) => hostWindow.invoke('ask', ...payload),
    askLong: (...payload) => hostWindow.invoke('ask-long', ...payload),
    check: async text => { throw new TypeError('checked ' + text) },
    onNews: listener => hostWindow.subscribe('news', listener),
  },
  security: { contextIsolation: true },
})`

/** Default window options, for a test to override. */
export function windowOptions(changes: Partial<WindowOptions> = {}): WindowOptions {
  return {
    title: 'Test',
    width: 1000,
    height: 700,
    minimumWidth: 960,
    minimumHeight: 640,
    background: '#f8f8ff',
    address,
    headers: {},
    bridgeScript,
    developerTools: false,
    serve: async path => (path === '/' ? html('<title>Page</title>') : undefined),
    answer: async (_channel, [payload]) => payload,
    answeredInPieces: ['ask-long'],
    ...changes,
  }
}

export const html = (text: string) => ({ body: Buffer.from(text), type: 'text/html; charset=utf-8' })

/** Runs a function in the page, with plain data in and out. */
export const inPage = <Input, Output>(
  window: HostWindow,
  run: (input: Input) => Output,
  input?: Input,
): Promise<Awaited<Output>> =>
  window.evaluate(`(${run})(${JSON.stringify(input)})`) as Promise<Awaited<Output>>
