import { Truck } from 'lucide-react'
import { EmptyState } from '#renderer/ui/empty-state.tsx'
import { useT } from '#renderer/ui/language.ts'
import { suppliers } from '../supplier-labels.ts'

/** In place of an empty list of suppliers. */
export const NoSuppliers = ({ isNarrowed }: { readonly isNarrowed?: boolean }) => (
  <EmptyState icon={<Truck />} title={useT()(suppliers.noSuppliers)} isNarrowed={isNarrowed} />
)
