type Name<Fields> = keyof Fields & string

/**
 * What the user has changed since the form opened, to be laid over the record as it is stored by now: others may have
 * changed the rest. A value that was sent (`useSent`) and then put back is a change too. Fields that mean something only
 * together are given as a group, which goes as a whole.
 */
export function changedFields<Fields extends object>(
  opened: Fields,
  sent: readonly Fields[],
  entered: Fields,
  groups: readonly (readonly Name<Fields>[])[] = [],
): Partial<Fields> {
  const isChanged = (name: Name<Fields>) =>
    [opened, ...sent].some(earlier => !Object.is(plain(earlier[name]), plain(entered[name])))
  const goes = (name: Name<Fields>) =>
    isChanged(name) || groups.some(group => group.includes(name) && group.some(isChanged))
  const names = Object.keys({ ...opened, ...entered }) as Name<Fields>[]
  return Object.fromEntries(names.filter(goes).map(name => [name, entered[name]])) as Partial<Fields>
}

/** Requests trim their texts, so a space at the end is no change. */
function plain(value: unknown): unknown {
  if (typeof value === 'string') return value.trim()
  return typeof value === 'object' ? JSON.stringify(value) : value
}
