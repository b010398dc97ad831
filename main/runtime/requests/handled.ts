/**
 * The fields of a request, for code that takes them one by one. Each is named here, so that a field which is added to the
 * schema doesn't compile until something becomes of it.
 */
export type Handled<Fields, Named extends PropertyKey> = [Exclude<keyof Fields, Named>] extends [never]
  ? Fields
  : { readonly unhandledField: Exclude<keyof Fields, Named> }
