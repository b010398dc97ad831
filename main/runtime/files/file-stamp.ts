/** A time as file names carry it: 2025-01-31T14:23:05.123Z becomes 20250131-142305. */
export const fileStamp = (isoTime: string): string =>
  isoTime.slice(0, 19).replaceAll(/[-:]/g, '').replace('T', '-')
