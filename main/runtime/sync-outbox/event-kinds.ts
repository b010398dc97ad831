/** What the central server learns of: the kinds of record, and what can have happened to each. */
interface Operations {
  sale: 'completed' | 'returned' | 'cancelled'
  stock: 'received' | 'issued' | 'adjusted' | 'written_off'
  product: 'created' | 'updated'
  category: 'created' | 'updated'
  customer: 'created' | 'updated'
  customer_payment: 'created'
  shift: 'opened' | 'closed'
  cash_session: 'opened' | 'closed'
  cash_transaction: 'created'
}

type EventOf<EntityType extends keyof Operations> = {
  entityType: EntityType
  entityId: string
  operation: Operations[EntityType]
  /** A snapshot that stands for itself: the record isn't read again when the event leaves. */
  payload: object
}

export type SyncEvent = { [EntityType in keyof Operations]: EventOf<EntityType> }[keyof Operations]
