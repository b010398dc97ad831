/*
 * Gathers the conditions that deserve a warning and shows a banner for each one that
 * `statusBanners` returns. The polled values, the damage state and the time go into that function,
 * which chooses the banners and their texts. This component adds what the user may do about them:
 * `actions` maps each action to a function, or to false when it isn't open to this user. `Banner`
 * draws one entry and runs its action.
 */
import {
  CloudOff,
  Download,
  HardDrive,
  KeyRound,
  type LucideIcon,
  ReceiptText,
  ShieldAlert,
} from 'lucide-react'
import { useEffect } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { isWebClient } from '#bridge/is-web-client.ts'
import { SITE_LINKS } from '#common/deployment.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import { useCompanyChanges } from '#renderer/documents/company-changes.ts'
import { leaveForRecovery, useDamage } from '#renderer/recovery/use-damage.ts'
import { askForVatNumber } from '#renderer/settings/vat-number-request.ts'
import { Button } from '#renderer/ui/button.tsx'
import { classes } from '#renderer/ui/classes.ts'
import { useDirection, useT } from '#renderer/ui/language.ts'
import { useAction } from '#renderer/ui/use-action.ts'
import { usePoll } from '#renderer/ui/use-poll.ts'
import {
  type BannerAction,
  bannerActions,
  type StatusBanner,
  sendingInvoices,
  statusBanners,
} from './banner-texts.ts'
import { useClock } from './clock.tsx'
import { useShellNavigation } from './use-shell-navigation.ts'

const HALF_MINUTE = 30_000
const MINUTE = 60_000

/**
 * Typed by banner id, so a new kind of banner without an icon doesn't compile.
 */
const ICONS: Readonly<Record<StatusBanner['id'], LucideIcon>> = {
  damage: HardDrive,
  storage: HardDrive,
  update: Download,
  'lost-keys': KeyRound,
  'refused-invoices': CloudOff,
  certificate: ShieldAlert,
  'undelivered-invoices': CloudOff,
  'missing-sales': HardDrive,
  'vat-number': ReceiptText,
}

const TONES: Readonly<Record<StatusBanner['tone'], string>> = {
  danger: 'bg-bad-soft text-bad',
  warning: 'bg-warn-soft text-warn',
  information: 'bg-accent-soft text-accent-text',
}

interface StatusBannersProps {
  readonly user: Pick<AuthenticatedUser, 'permissions'>
}

/** The banners above every page: damaged data, updates, disk space and e-invoicing alerts. */
export function StatusBanners({ user }: StatusBannersProps) {
  const direction = useDirection()
  const { canAccess, navigate, currentRouteId } = useShellNavigation(user)
  const now = useClock(HALF_MINUTE).getTime()
  const damage = useDamage()
  // The last argument is the condition for polling: updates and disk space don't concern the web
  // client, and the polls below depend on the user's permissions or the current page.
  const update = usePoll(ipcClient.autoUpdate.getState, HALF_MINUTE, !isWebClient)
  const storage = usePoll(ipcClient.getStorageStatus, 10 * MINUTE, !isWebClient)
  const zatca = usePoll(() => ipcClient.zatca.alerts(), MINUTE, user.permissions.includes('zatca.view'))
  const missingSales = usePoll(
    ipcClient.missingSales.find,
    10 * MINUTE,
    user.permissions.includes('backup.read'),
  )
  // Asked on the register and dashboard pages only.
  const lacksVatNumber = usePoll(
    ipcClient.printing.lacksVatNumber,
    10 * MINUTE,
    currentRouteId === 'register' || currentRouteId === 'dashboard',
  )
  // the register's printer settings hold the number too
  useEffect(() => useCompanyChanges.subscribe(lacksVatNumber.refresh), [lacksVatNumber.refresh])
  // All three are needed to enter the number; other users get the "ask" variant of the banner.
  const mayEnterVatNumber =
    canAccess('settings') &&
    user.permissions.includes('printing.read') &&
    user.permissions.includes('printing.manage')
  // False takes away just the button: the banner itself still appears, so the user learns of the
  // problem even without the right to solve it. Plain calls such as `navigate` are wrapped in
  // async functions because an `Action` must return a promise.
  const actions: Readonly<Record<BannerAction, Action | false>> = {
    'find-backup': leaveForRecovery,
    'install-update': () => ipcClient.autoUpdate.installNow(),
    'download-update': SITE_LINKS.download !== '' && (() => ipcClient.support.openSite('download')),
    'send-invoices':
      user.permissions.includes('zatca.manage') &&
      (async () => {
        // The retry has to finish before the refresh, which could otherwise fetch the alerts as
        // they were before it.
        await ipcClient.zatca.retryNow()
        await zatca.refresh()
      }),
    'confirm-missing-sales': async () => {
      // The refresh lets the banner follow the confirmation at once; the next regular poll may be
      // ten minutes away.
      await ipcClient.missingSales.confirm()
      await missingSales.refresh()
    },
    'enter-vat-number': async () => askForVatNumber(),
    'link-device':
      user.permissions.includes('zatca.manage') && canAccess('zatca') && (async () => navigate('zatca')),
  }
  // `vatNumber` stays undefined unless the check has answered that the number is lacking; then it
  // is "enter" or "ask", depending on the user's rights.
  const banners = statusBanners({
    damage,
    storage: storage.value,
    update: update.value,
    zatca: zatca.value,
    missingSales: missingSales.value,
    vatNumber: lacksVatNumber.value ? (mayEnterVatNumber ? 'enter' : 'ask') : undefined,
    now,
    direction,
  })
  // Keyed by id, so a banner keeps its busy state while others come and go.
  return banners.map(banner => (
    <Banner key={banner.id} {...banner} onAction={banner.action && actions[banner.action]} />
  ))
}

type Action = () => Promise<unknown>

interface BannerProps extends StatusBanner {
  /** Falsy when the user or this installation can't perform the action. */
  readonly onAction: Action | false | undefined
}

function Banner({ id, tone, role, text, action, onAction }: BannerProps) {
  const t = useT()
  // Each banner has its own busy state, so a running action disables its own button and no other.
  // Only sending invoices changes the button's text meanwhile.
  const { isBusy, run } = useAction()
  const Icon = ICONS[id]
  return (
    <div
      role={role}
      className={classes(
        'flex min-h-9 shrink-0 items-center gap-2.5 border-b px-4 py-1 text-small font-medium',
        TONES[tone],
      )}
    >
      <Icon className="size-4.5 shrink-0" aria-hidden />
      <p className="min-w-0 grow">{text}</p>
      {action && onAction && (
        <Button size="small" className="h-7!" disabled={isBusy} onClick={() => run(onAction)}>
          {t(isBusy && action === 'send-invoices' ? sendingInvoices : bannerActions[action])}
        </Button>
      )}
    </div>
  )
}
