type Layout = 'retail' | 'cafe'

export const trackToTemplateLayout = (businessTrack: string): Layout =>
  businessTrack === 'cafe' ? 'cafe' : 'retail'

/** The shop's track decides; without one the layout stored on the sale, and then the branch's. */
export function resolveEffectiveTemplateLayout(known: {
  readonly businessTrack?: string | null
  readonly saleLayout?: string | null
  readonly branchLayout?: string | null
}): Layout {
  if (known.businessTrack) return trackToTemplateLayout(known.businessTrack)
  return (known.saleLayout || known.branchLayout) === 'retail' ? 'retail' : 'cafe'
}
