export { appliedTenderCents, documentSign } from './applied-tender.ts'
export { cashDeskHandlers } from './handlers.ts'
export { createCashDeskServices } from './services.ts'
export { openShiftIdOf, resolveShiftForSale, shiftTakingCash } from './shifts/shift-for-sale.ts'
