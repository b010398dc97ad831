/*
 * Answers the requests about customers, from the list to the account statement. A write runs in
 * one transaction together with its audit record and outbox event, so they are stored together or
 * not at all. Creating, updating and switching a customer on or off end in `recordCustomerChange`,
 * which builds the event and the answer from the same row; a payment has its own path in
 * `recordCustomerPayment`. Amounts arrive and leave as decimals and are stored in cents.
 */
import { and, desc, eq, or, sql } from 'drizzle-orm'
import { fromCents, toCents } from '#common/decimal.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import type {
  CreateCustomerInput,
  CustomerDetailSummary,
  CustomerListQuery,
  CustomerReportSummary,
  CustomerSalesHistoryQuery,
  CustomerSalesHistoryResult,
  CustomerStatementSummary,
  RecordCustomerPaymentInput,
  SafeCustomerSummary,
  UpdateCustomerInput,
} from '#contract/customers.ts'
import { recordChange } from '#main/access/index.ts'
import {
  contains,
  type Db,
  enqueueSyncEvent,
  insertRow,
  keepAnswer,
  mustExist,
  nameContains,
  newId,
  type Tx,
  updateRow,
} from '#main/runtime/index.ts'
import { customers } from '../tables.ts'
import { selectCustomerFigures } from './customer-figures.ts'
import { buildCustomerPayload } from './customer-payloads.ts'
import { type Customer, existingCustomer, mapSafeCustomer } from './customer-record.ts'
import { recordCustomerPayment } from './record-payment.ts'
import { salesActivity, salesHistory } from './sales-history.ts'
import { customerStatement } from './statement.ts'

/** Customers and their credit accounts. A customer is disabled, never deleted. */
export class CustomerService {
  readonly #db: Db

  constructor(db: Db) {
    this.#db = db
  }

  list({ search, status }: CustomerListQuery): SafeCustomerSummary[] {
    const { isActive, name, phone, seq } = customers
    // `and` skips undefined conditions, so status `all` without a search lists every customer. An
    // empty search counts as none.
    const isWanted = and(
      status === 'all' ? undefined : eq(isActive, status === 'active'),
      search ? or(nameContains(name, search), contains(phone, search)) : undefined,
    )
    // `NOCASE` puts "badr" before "Zaid", and `seq` keeps customers of the same name in a fixed
    // order.
    return this.#db
      .select()
      .from(customers)
      .where(isWanted)
      .orderBy(desc(isActive), sql`${name} COLLATE NOCASE`, seq)
      .all()
      .map(mapSafeCustomer)
  }

  get(id: string): CustomerDetailSummary {
    return { ...mapSafeCustomer(existingCustomer(this.#db, id)), ...salesActivity(this.#db, id) }
  }

  create(input: CreateCustomerInput, actor: AuthenticatedUser): SafeCustomerSummary {
    const { name, phone, creditLimit, ...details } = input
    const id = newId()
    return this.#db.transaction(tx => {
      const creditLimitCents = toCents(creditLimit)
      // The row is read back after the insert, since the answer and the event also need columns
      // that aren't given here, such as the balance.
      insertRow(tx, customers, { id, name, phone, creditLimitCents, ...emptyAsNull(details) })
      return keepAnswer(tx, recordCustomerChange(tx, existingCustomer(tx, id), actor, 'create', { name }))
    })
  }

  /** A field that isn't given keeps its value. */
  update(input: UpdateCustomerInput, actor: AuthenticatedUser): SafeCustomerSummary {
    const { customerId, name: newName, phone, creditLimit, ...details } = input
    return this.#db.transaction(tx => {
      // The old row fills in the name and limit for the audit record, which carries both even when
      // the request changes one.
      const before = existingCustomer(tx, customerId)
      const name = newName ?? before.name
      const creditLimitCents = creditLimit === undefined ? before.creditLimitCents : toCents(creditLimit)
      updateRow(tx, customers, customerId, { name, phone, creditLimitCents, ...emptyAsNull(details) })
      // Read again so that the event and the answer show the whole row as it now stands.
      const customer = existingCustomer(tx, customerId)
      return keepAnswer(tx, recordCustomerChange(tx, customer, actor, 'update', { name, creditLimitCents }))
    })
  }

  setActive(id: string, isActive: boolean, actor: AuthenticatedUser): SafeCustomerSummary {
    return this.#db.transaction(tx => {
      const customer = existingCustomer(tx, id)
      // A repeated request ends here, without a second audit record or event.
      if (customer.isActive === isActive) return mapSafeCustomer(customer)
      updateRow(tx, customers, id, { isActive })
      // The row was read before the update, so the new flag is laid over it.
      return recordCustomerChange(tx, { ...customer, isActive }, actor, isActive ? 'enable' : 'disable')
    })
  }

  recordPayment(input: RecordCustomerPaymentInput, actor: AuthenticatedUser): SafeCustomerSummary {
    return this.#db.transaction(tx =>
      keepAnswer(tx, mapSafeCustomer(recordCustomerPayment(tx, input, actor))),
    )
  }

  salesHistory(query: CustomerSalesHistoryQuery): CustomerSalesHistoryResult {
    return salesHistory(this.#db, query)
  }

  statement(id: string): Promise<CustomerStatementSummary> {
    return customerStatement(this.#db, id)
  }

  report(): CustomerReportSummary {
    // An aggregate without grouping gives one row even when there are no customers, so `mustExist`
    // holds, and SQLite's `total` gives 0 where `sum` would give null.
    const { outstandingCents, ...counts } = mustExist(selectCustomerFigures(this.#db).get())
    return { ...counts, totalOutstanding: fromCents(outstandingCents) }
  }
}

/**
 * Admits text fields alone, so `creditLimit`, a number, has to be taken out of the input before
 * the rest goes through `emptyAsNull`.
 */
type Texts<Fields> = { readonly [Field in keyof Fields]: string | null | undefined }

/** An empty text is stored as null; what is absent stays absent. */
const emptyAsNull = <Fields extends Texts<Fields>>(fields: Fields): Texts<Fields> =>
  Object.fromEntries(
    Object.entries<string | null | undefined>(fields).map(([field, text]) => [
      field,
      text === '' ? null : text,
    ]),
  ) as Texts<Fields> // the same names

/** Writes the audit record and the outbox event of a change, and returns the answer to its request. */
function recordCustomerChange(
  tx: Tx,
  customer: Customer,
  actor: AuthenticatedUser,
  verb: 'create' | 'update' | 'enable' | 'disable',
  newValue?: object,
): SafeCustomerSummary {
  // The audit record keeps the exact verb, while the outbox knows just `created` and `updated`; a
  // disabled customer is recognised there by `isActive` in the payload.
  recordChange(tx, { actor, action: `customer.${verb}`, entity: 'Customer', entityId: customer.id, newValue })
  enqueueSyncEvent(tx, {
    entityType: 'customer',
    entityId: customer.id,
    operation: verb === 'create' ? 'created' : 'updated',
    payload: buildCustomerPayload(customer),
  })
  return mapSafeCustomer(customer)
}
