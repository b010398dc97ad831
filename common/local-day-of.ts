const two = (number: number): string => String(number).padStart(2, '0')

/** The day on the shop's clock, as a date field holds it: `2026-12-31`. */
export const localDayOf = (time: Date): string =>
  `${time.getFullYear()}-${two(time.getMonth() + 1)}-${two(time.getDate())}`
