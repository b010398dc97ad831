/** A time on the shop's clock on that day, as ISO text in UTC. */
export const momentOf = (day: string, clock: string): string => new Date(`${day}T${clock}`).toISOString()
