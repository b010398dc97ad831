import { INITIAL_PREVIOUS_HASH } from '#main/einvoice/index.ts'
import type { TestGateway } from './gateway/test-gateway.ts'

/** The counters that the gateway has accepted in production, lowest first; "broken" where a hash doesn't link. */
export const chainAt = (gateway: TestGateway): (number | 'broken')[] =>
  gateway
    .invoices('production')
    .toSorted((one, other) => one.counter - other.counter)
    .map(({ counter, previousHash }, index, all) =>
      previousHash === (all[index - 1]?.invoiceHash ?? INITIAL_PREVIOUS_HASH) ? counter : 'broken',
    )
