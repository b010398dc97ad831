import { expect, test } from 'vitest'
import { testClock } from '#main/testing/test-clock.ts'
import { RequestRouter } from '../requests/request-router.ts'
import { getDiagnostics } from './diagnostic-log.ts'
import { registerReportHandler } from './report-handler.ts'

test('the screens report their failures, thirty times a minute', async () => {
  using clock = testClock()
  const router = new RequestRouter()
  registerReportHandler(router)
  const report = (payload: unknown) => router.request('diagnostics:report', payload, () => {})

  expect(await report({ kind: 'view', message: 'broken', stack: 5 })).toEqual({ ok: true })
  expect(await report({ kind: 'react', message: '', stack: 'x'.repeat(3000) })).toEqual({ ok: true })
  expect(getDiagnostics()[0]).toMatchObject({
    level: 'error',
    scope: 'renderer.react',
    message: 'Unknown error',
    source: 'renderer',
    outcome: 'failed',
  })
  for (const refused of [
    null,
    'text',
    { kind: 'other', message: 'x' },
    { kind: 'error', message: 'x'.repeat(1601) },
  ])
    expect(await report(refused)).toEqual({ ok: false })

  for (let n = 7; n <= 30; n++) expect(await report({ kind: 'error', message: 'x' })).toEqual({ ok: true })
  expect(await report({ kind: 'error', message: 'x' })).toEqual({ ok: false })
  await clock.advance(60_001)
  expect(await report({ kind: 'error', message: 'x' })).toEqual({ ok: true })
})

test('only the start of a huge stack is redacted and kept', async () => {
  const router = new RequestRouter()
  registerReportHandler(router)
  // the key shrinks to a few characters, so its end would be kept if all of it were read
  const key = `-----BEGIN PRIVATE KEY-----${'a'.repeat(1_000_000)}-----END PRIVATE KEY-----`
  const report = { kind: 'error', message: 'x', stack: `at ali@shop.example ${key} the end` }
  expect(await router.request('diagnostics:report', report, () => {})).toEqual({ ok: true })
  expect(getDiagnostics()[0]?.stack).toBe('at [REDACTED EMAIL] [REDACTED PEM]')
})
