import { defineChannels } from './channel.ts'

export const reportsChannels = defineChannels({
  reportsDailySales: {
    channel: 'reports:daily-sales',
    api: 'reports.dailySales',
    request: reportDateRangeQuerySchema,
    result: dailySalesReportSchema,
  },
  reportsMonthlySales: {
    channel: 'reports:monthly-sales',
    api: 'reports.monthlySales',
    request: reportDateRangeQuerySchema,
    result: monthlySalesReportSchema,
  },
  reportsSalesByCashier: {
    channel: 'reports:sales-by-cashier',
    api: 'reports.salesByCashier',
    request: reportDateRangeQuerySchema,
    result: salesByCashierReportSchema,
  },
  reportsSalesByProduct: {
    channel: 'reports:sales-by-product',
    api: 'reports.salesByProduct',
    request: reportDateRangeQuerySchema,
    result: salesByProductReportSchema,
  },
  reportsSalesByCategory: {
    channel: 'reports:sales-by-category',
    api: 'reports.salesByCategory',
    request: reportDateRangeQuerySchema,
    result: salesByCategoryReportSchema,
  },
  reportsPurchases: {
    channel: 'reports:purchases',
    api: 'reports.purchases',
    request: reportDateRangeQuerySchema,
    result: purchasesReportSchema,
  },
  reportsProfit: {
    channel: 'reports:profit',
    api: 'reports.profit',
    request: reportDateRangeQuerySchema,
    result: profitReportSchema,
  },
  reportsInventory: { channel: 'reports:inventory', api: 'reports.inventory', result: inventoryReportSchema },
  reportsLowStock: { channel: 'reports:low-stock', api: 'reports.lowStock', result: lowStockReportSchema },
  reportsDeadStock: {
    channel: 'reports:dead-stock',
    api: 'reports.deadStock',
    request: deadStockReportQuerySchema,
    absent: {},
    result: deadStockReportSchema,
  },
  reportsExpiry: { channel: 'reports:expiry', api: 'reports.expiry', result: expiryReportSchema },
  reportsCustomers: {
    channel: 'reports:customers',
    api: 'reports.customers',
    request: reportDateRangeQuerySchema,
    result: customersReportSchema,
  },
  reportsSuppliers: {
    channel: 'reports:suppliers',
    api: 'reports.suppliers',
    request: reportDateRangeQuerySchema,
    result: suppliersReportSchema,
  },
  reportsCash: {
    channel: 'reports:cash',
    api: 'reports.cash',
    request: reportDateRangeQuerySchema,
    result: cashPeriodReportSchema,
  },
  reportsExpenses: {
    channel: 'reports:expenses',
    api: 'reports.expenses',
    request: reportDateRangeQuerySchema,
    result: expensesReportSchema,
  },
  reportsTax: {
    channel: 'reports:tax',
    api: 'reports.tax',
    request: reportDateRangeQuerySchema,
    result: taxReportSchema,
  },
  reportsProductMovement: {
    channel: 'reports:product-movement',
    api: 'reports.productMovement',
    request: productMovementReportQuerySchema,
    result: productMovementReportSchema,
  },
  reportsStocktaking: {
    channel: 'reports:stocktaking',
    api: 'reports.stocktaking',
    request: reportDateRangeQuerySchema,
    result: stocktakingReportSchema,
  },
  reportsBalanceSheet: {
    channel: 'reports:balance-sheet',
    api: 'reports.balanceSheet',
    request: reportDateRangeQuerySchema,
    result: balanceSheetReportSchema,
  },
})
