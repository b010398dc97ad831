/*
 * Binds the four channels for looking into returns to the service. All of them ask for the same
 * read permission, and none registered here records a return.
 */
import { type Handler, handler } from '#main/runtime/index.ts'
import type { ReturnsService } from './returns-service.ts'

export const returnsHandlers = (returns: ReturnsService): readonly Handler[] => [
  handler('returns:search-sales', 'returns.read', query => returns.searchSales(query)),
  handler('returns:search-purchases', 'returns.read', query => returns.searchPurchases(query)),
  handler('returns:list', 'returns.read', query => returns.list(query)),
  handler('returns:report', 'returns.read', () => returns.report()),
]
