/** The entity types of outbox events, and the operations of each. */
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
  /** A complete snapshot: the record isn't read again when the event is sent. */
  payload: object
}

export type SyncEvent = { [EntityType in keyof Operations]: EventOf<EntityType> }[keyof Operations]
