/*
 * Lays out a whole statement in one scrolling area: an optional header with the balance badge,
 * then a SheetTable for each sheet. Headings serve as React keys, so they must differ and at most
 * one sheet may go without.
 */
import { Badge } from '#renderer/ui/badge.tsx'
import { useT } from '#renderer/ui/language.ts'
import { ScrollArea } from '#renderer/ui/scroll-area.tsx'
import { accounting } from '../accounting-labels.ts'
import { SheetTable } from './sheet-table.tsx'
import type { Statement } from './statement.ts'

/** A statement as on paper: its title with the period, and the sheets below each other in the same columns. */
export function StatementView({ statement }: { readonly statement: Statement }) {
  const { title, subtitle, isBalanced, sheets } = statement
  // The first sheet sets the width for all: two amounts allow 512 + 144 * 2 = 800 pixels. With no
  // sheet or no amounts there is no limit.
  const amountCount = sheets[0]?.columns.filter(({ kind }) => kind === 'money').length
  return (
    <ScrollArea label={title} className="min-h-0 grow overflow-auto">
      {/* no wider than the eye can follow a line */}
      <div className="mx-auto" style={{ maxWidth: amountCount ? 512 + 144 * amountCount : undefined }}>
        {subtitle && (
          <header className="flex flex-wrap items-center gap-x-3 gap-y-1 px-4 pt-3 pb-1">
            <h2 className="text-large font-semibold">{title}</h2>
            <p className="grow text-quiet tabular-nums">{subtitle}</p>
            {isBalanced !== undefined && <BalanceBadge isBalanced={isBalanced} />}
          </header>
        )}
        {sheets.map(sheet => (
          <SheetTable key={sheet.heading ?? ''} sheet={sheet} />
        ))}
      </div>
    </ScrollArea>
  )
}

/**
 * Rendered only where isBalanced is set: false gives a warning, while undefined means that the
 * statement has no sides to compare.
 */
function BalanceBadge({ isBalanced }: { readonly isBalanced: boolean }) {
  const t = useT()
  return (
    <Badge tone={isBalanced ? 'good' : 'warn'}>
      {t(isBalanced ? accounting.balanced : accounting.mustBalance)}
    </Badge>
  )
}
