/*
 * Lists the rows an import could not write, each with its row number, SKU and reasons. The rows
 * are picked out of the import result by their status, and the heading says so when they are fewer
 * than the failures counted.
 */
import type { ProductImportExecuteResult } from '#contract/product-import.ts'
import { useT } from '#renderer/ui/language.ts'
import { RowMessages } from './row-messages.tsx'

const TEXTS = {
  title: { en: 'Rows that failed', ar: 'الصفوف التي فشل استيرادها' },
  row: { en: 'Row', ar: 'الصف' },
  // A function, because the number is placed differently in each language.
  firstOnly: (count: number) => ({ en: `the first ${count}`, ar: `أول ${count} صف` }),
}

interface FailedRowsProps {
  readonly result: ProductImportExecuteResult
}

/** Each failed row with its number, SKU and reasons. */
export function FailedRows({ result }: FailedRowsProps) {
  const t = useT()
  // Can hold fewer rows than `result.failed`: with 120 failures counted and 100 failed rows
  // present, the heading adds "(the first 100)".
  const rows = result.rows.filter(({ status }) => status === 'failed')
  return (
    <section className="flex min-h-0 flex-col gap-2">
      <h3 className="font-medium">
        {t(TEXTS.title)}
        {rows.length < result.failed && ` (${t(TEXTS.firstOnly(rows.length))})`}
      </h3>
      <ul className="min-h-0 divide-y overflow-y-auto rounded-medium border">
        {rows.map(({ row, sku, message, labels }) => (
          <li
            key={row}
            className="grid grid-cols-[6rem_9rem_1fr] items-baseline gap-3 px-4 py-1.5 text-small"
          >
            <span className="text-quiet tabular-nums">
              {t(TEXTS.row)} {row}
            </span>
            <span className="line-clamp-2 font-medium wrap-anywhere">
              <bdi>{sku}</bdi>
            </span>
            <span className="wrap-anywhere">
              <RowMessages labels={labels} message={message} />
            </span>
          </li>
        ))}
      </ul>
    </section>
  )
}
