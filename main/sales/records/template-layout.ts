import type { BusinessTrack, TemplateLayout } from '#contract/business-track.ts'

interface Layouts {
  readonly track?: BusinessTrack | null
  readonly saleLayout?: TemplateLayout | null
  readonly branchLayout?: TemplateLayout | null
}

/** The layout of a sale's documents. Each track has the layout of its own name. */
export const resolveEffectiveTemplateLayout = ({
  track,
  saleLayout,
  branchLayout,
}: Layouts): TemplateLayout => track ?? saleLayout ?? branchLayout ?? 'cafe'
