/** A measurement and its baseline from the same run. */
export interface Figure {
  readonly name: string
  readonly measured: number
  readonly against?: number
  readonly reference?: string
  readonly unit: string
  /** The upper limit for the value, or for its ratio to the baseline. Absent for informational figures. */
  readonly aim?: { readonly value: number } | { readonly ratio: number }
}

export const median = (values: readonly number[]): number =>
  values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN

export const mean = (values: readonly number[]): number =>
  values.reduce((sum, value) => sum + value, 0) / values.length

export function lineOf({ name, measured, against, reference, unit, aim }: Figure): string {
  const ratio = against === undefined ? Number.NaN : measured / against
  const compared =
    against === undefined ? '' : `, ${ratio.toFixed(2)} times ${reference} (${short(against)} ${unit})`
  const figures = `${name}: ${short(measured)} ${unit}${compared}`
  if (!aim) return `       ${figures}`
  const [limit, met] =
    'ratio' in aim
      ? [`${aim.ratio} times`, ratio < aim.ratio]
      : [`${aim.value} ${unit}`, measured < aim.value]
  return `${met ? 'ok    ' : 'MISSED'} ${figures}; aim: under ${limit}`
}

const short = (value: number): string =>
  value >= 1000 ? Math.round(value).toLocaleString('en-GB') : value.toPrecision(3)
