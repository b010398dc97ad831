// The settings of the self-checks: accounts that they make in a throwaway database, and that exist nowhere else.

const CASHIER = { username: 'cashier', password: 'tillerx-vaultkey-764' }

export const PHASE_1_ACCOUNTS = {
  administrator: { username: 'admin', displayName: 'Smoke Administrator', password: 'stepxa1-lockkey-958' },
  cashier: { ...CASHIER, displayName: 'Smoke Cashier' },
  wrongPassword: 'badguess-x9qzk',
}

export const PHASE_20_ACCOUNTS = {
  administrator: { username: 'admin', displayName: 'QA Administrator', password: 'stepxb20-gatekey-417' },
  cashier: { ...CASHIER, displayName: 'QA Cashier' },
}

/** Of the product check, and of the bulk import in the shop that it leaves. */
export const PRODUCT_ADMINISTRATOR = {
  username: 'admin',
  displayName: 'Product QA Admin',
  password: 'itemline-approvalrun-gatekey-62',
}
