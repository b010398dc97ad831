/*
 * Shows the outcome of a finished import: how many products were created, updated, skipped and
 * failed. Failed is the one count marked as bad, and any failure also brings up the list of failed
 * rows. The result arrives complete, so nothing is requested here.
 */
import { FileSpreadsheet } from 'lucide-react'
import type { ProductImportExecuteResult } from '#contract/product-import.ts'
import { products } from '../product-labels.ts'
import { Counts } from './counts.tsx'
import { FailedRows } from './failed-rows.tsx'

interface DoneStepProps {
  readonly result: ProductImportExecuteResult
}

export const DoneStep = ({ result }: DoneStepProps) => (
  <>
    <p className="m-auto flex flex-col items-center gap-3 font-medium">
      <FileSpreadsheet className="size-8 text-accent-text" aria-hidden />
      <span>
        <Counts
          of={[
            [products.created, result.created],
            [products.updated, result.updated],
            [products.skipped, result.skipped],
            [products.failed, result.failed, true],
          ]}
        />
      </span>
    </p>
    {result.failed > 0 && <FailedRows result={result} />}
  </>
)
