/*
 * Renders a bar at the bottom of its container that counts the logged errors and expands into the
 * full list of diagnostics. The entries come in as a prop, while the open state lives in the shell
 * store, so it outlasts this component and can be changed from elsewhere.
 */
import { ChevronDown, ChevronUp, SquareTerminal } from 'lucide-react'
import type { DiagnosticEntry, DiagnosticLevel } from '#contract/runtime.ts'
import { fill, useT } from '#renderer/ui/language.ts'
import { formatClock } from './clock.tsx'
import { shellUi } from './labels.ts'
import { useShellStore } from './shell-store.ts'

/**
 * Keyed by the level type, so a new level doesn't compile until it has a color.
 */
const LEVEL_CLASSES: Readonly<Record<DiagnosticLevel, string>> = {
  error: 'text-bad',
  warn: 'text-warn',
  info: 'text-good',
}

interface DiagnosticsDrawerProps {
  readonly diagnostics: readonly DiagnosticEntry[]
}

export function DiagnosticsDrawer({ diagnostics }: DiagnosticsDrawerProps) {
  const t = useT()
  const isOpen = useShellStore(state => state.diagnosticsExpanded)
  const setOpen = useShellStore(state => state.setDiagnosticsExpanded)
  // The arrow points the way the panel will move on a click: down when it is open, up when it is
  // closed.
  const Chevron = isOpen ? ChevronDown : ChevronUp
  // Warnings and infos are listed but not counted: two warnings and one error show 1. The count
  // stays visible while the drawer is closed.
  const count = diagnostics.filter(entry => entry.level === 'error').length
  return (
    <section className="shrink-0 border-t bg-sunken text-tiny">
      <button
        type="button"
        aria-expanded={isOpen}
        aria-label={t(isOpen ? shellUi.collapseDiagnostics : shellUi.expandDiagnostics)}
        onClick={() => setOpen(!isOpen)}
        className="flex h-7 w-full items-center gap-2 px-4 text-quiet -outline-offset-2 transition-colors hover:text-ink [&_svg]:size-3.5"
      >
        <Chevron aria-hidden />
        <SquareTerminal aria-hidden />
        {fill(t(shellUi.diagnosticsErrors), { count })}
      </button>
      {isOpen && (
        <div className="h-36 overflow-y-auto border-t px-4 py-2">
          {diagnostics.length === 0 ? (
            <p className="text-quiet">{t(shellUi.noDiagnostics)}</p>
          ) : (
            <Entries entries={diagnostics} />
          )}
        </div>
      )}
    </section>
  )
}

/** Always left to right: log entries are in English. */
const Entries = ({ entries }: { readonly entries: readonly DiagnosticEntry[] }) => (
  <ul dir="ltr" className="font-mono">
    {entries.map(({ timestamp, level, scope, message }, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: entries have no id and hold no state
      <li key={index} className="flex gap-3">
        <time className="shrink-0 text-quiet">{formatClock(new Date(timestamp))}</time>
        <span className={`w-11 shrink-0 font-semibold uppercase ${LEVEL_CLASSES[level]}`}>{level}</span>
        <span className="min-w-0 wrap-anywhere">
          [{scope}] {message}
        </span>
      </li>
    ))}
  </ul>
)
