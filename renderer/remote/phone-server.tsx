/*
 * Shows the address that is typed into a phone, the full base URL below it, and whether the server
 * runs. A status that is still undefined is replaced by a placeholder, so the same markup is laid
 * out before and after loading, hidden at first and then visible.
 */
import type { PosSyncStatus } from '#contract/remote.ts'
import { classes } from '#renderer/ui/classes.ts'
import { CopyButton } from '#renderer/ui/copy-button.tsx'
import { useT } from '#renderer/ui/language.ts'
import { pairing as labels } from './pairing-labels.ts'
import { serverHint } from './pairing-texts.ts'

/**
 * Stands in until the status arrives. It is rendered but invisible, so its text serves to reserve
 * the height of the block.
 */
const UNKNOWN = { baseUrl: 'http://…', isRunning: false, ips: [] }

/** Where the phone finds this desktop. */
export function PhoneServer({ status }: { readonly status: PosSyncStatus | undefined }) {
  const t = useT()
  return (
    <div className="flex flex-col items-center gap-2 border-t p-5">
      <p className="text-quiet">{t(labels.address)}</p>
      {/* keeps its place while it is loaded: what lies below would move away from the mouse */}
      <div className={classes('contents', !status && 'invisible')}>
        <Address {...(status ?? UNKNOWN)} />
      </div>
    </div>
  )
}

/**
 * Takes just three fields of the status, which is why the placeholder fits as well.
 */
function Address({ baseUrl, isRunning, ips }: Pick<PosSyncStatus, 'baseUrl' | 'isRunning' | 'ips'>) {
  const t = useT()
  // The same string is shown and copied. The placeholder URL gives "…:3311", since a host without
  // a port gets the default one.
  const hint = serverHint(baseUrl)
  return (
    <>
      <div className="flex flex-wrap items-center justify-center gap-3">
        <p dir="ltr" className="font-mono text-title font-semibold wrap-anywhere select-all">
          {hint}
        </p>
        <CopyButton value={hint} label={labels.copyAddress} copied={labels.copied} />
      </div>
      <p dir="ltr" className="font-mono text-small text-quiet wrap-anywhere">
        {baseUrl}
      </p>
      <p className="text-small text-quiet">
        <span className={classes(isRunning ? 'text-good' : 'text-bad')}>
          {t(isRunning ? labels.running : labels.stopped)}
        </span>
        {ips.length > 0 && (
          <>
            {' · '}
            <bdi dir="ltr">IPs: {ips.join(', ')}</bdi>
          </>
        )}
      </p>
    </>
  )
}
