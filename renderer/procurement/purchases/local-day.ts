const two = (number: number): string => String(number).padStart(2, '0')

/** The day on the shop's clock, as a date field holds it: `2026-12-31`. */
export const localDayOf = (time: Date): string =>
  `${time.getFullYear()}-${two(time.getMonth() + 1)}-${two(time.getDate())}`

/** A time on the shop's clock on that day, as ISO text in UTC. */
export const momentOf = (day: string, clock: string): string => new Date(`${day}T${clock}`).toISOString()
