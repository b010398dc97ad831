import { expect, test } from 'vitest'
import { failureMessages } from '#contract/messages/failure-messages.ts'
import { openTestShop, takeProgrammingErrors } from '#main/testing/test-shop.ts'
import { getDiagnostics } from '../diagnostics/index.ts'
import { handler } from './handler.ts'
import { registerHandlers } from './register-handlers.ts'

async function askBrokenHandler() {
  const shop = await openTestShop()
  shop.router.remove('auth:bootstrap:status')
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

test.fails('the test shop fails on it even where a refusal was expected', async () => {
  await askBrokenHandler().catch(() => {})
})
