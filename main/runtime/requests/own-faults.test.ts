/*
 * Tests what becomes of mistakes in the program's own handlers: a result that breaks its channel's
 * schema, and a write by a handler whose channel says that it reads. Each test puts a faulty
 * handler in place of the real one for auth:bootstrap:status and sends a request through the test
 * shop. The mistakes are then collected with `takeProgrammingErrors`, except in the test that is
 * meant to fail because nobody collects them.
 */
import { setImmediate } from 'node:timers/promises'
import { expect, test } from 'vitest'
import { failureMessages } from '#contract/messages/failure-messages.ts'
import { units } from '#main/catalog/tables.ts'
import { takeProgrammingErrors } from '#main/testing/programming-errors.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { insertRow } from '../database/index.ts'
import { getDiagnostics } from '../diagnostics/index.ts'
import { handler } from './handler.ts'
import { registerHandlers } from './register-handlers.ts'

async function askBrokenHandler() {
  const shop = await openTestShop()
  shop.router.remove('auth:bootstrap:status')
  // The cast gets a string past the compiler, so that only the check at run time can find it.
  const broken = handler('auth:bootstrap:status', 'none', () => ({
    required: 'perhaps' as unknown as boolean,
  }))
  registerHandlers(shop.router, [broken])
  return shop.request('auth:bootstrap:status')
}

test('a result that breaks its schema is logged as a programming error, not answered as a validation error', async () => {
  await expect(askBrokenHandler()).rejects.toThrow(failureMessages.programmingError.en)
  expect(takeProgrammingErrors()).toHaveLength(1)
  expect(getDiagnostics()).toContainEqual(
    expect.objectContaining({
      level: 'error',
      scope: 'auth:bootstrap:status',
      message: expect.stringContaining('The result of auth:bootstrap:status breaks its schema at "required"'),
    }),
  )
})

// `test.fails` passes only if its body's test fails. The refusal is swallowed here, so the logged
// error alone must cause that failure.
test.fails('the test shop fails on it even where a refusal was expected', async () => {
  await askBrokenHandler().catch(() => {})
})

test('a request that says it reads, and writes, fails its test', async () => {
  const shop = await openTestShop()
  shop.router.remove('auth:bootstrap:status')
  const writing = handler('auth:bootstrap:status', 'none', async () => {
    // The write comes after an await, so it has to be traced to its request across a turn of the
    // event loop.
    await setImmediate()
    shop.db.transaction(tx => insertRow(tx, units, { name: 'Crate', symbol: 'crate' }))
    return { required: false }
  })
  registerHandlers(shop.router, [writing])
  // a transaction is no write, and what another request writes meanwhile isn't this one's
  await Promise.all([
    shop.request('units:list', {}),
    shop.request('units:create', { name: 'Sack', symbol: 'sack' }),
  ])
  expect(takeProgrammingErrors()).toEqual([])
  await shop.request('auth:bootstrap:status')
  expect(takeProgrammingErrors()).toEqual([
    expect.objectContaining({ message: expect.stringContaining('auth:bootstrap:status says that it reads') }),
  ])
})
