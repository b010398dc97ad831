/*
 * Shows the live list of restaurant or store orders and connects each card to what the user may do
 * with it. A board store, created once per mount, loads the orders, tracks locks and refusals and
 * runs the actions; the page reads it and hands its functions down to the cards. Actions that need
 * a yes first go through useQuestion, whose open question is drawn as a dialog at the end of the
 * page. The variant and the user's permissions decide which actions a card receives, and an action
 * passed as undefined is one that it can't offer.
 */
import { ChefHat, Inbox, ReceiptText } from 'lucide-react'
import { useEffect, useState } from 'react'
import { useStore } from 'zustand'
import { ipcClient } from '#bridge/ipc-client.ts'
import { isWebClient } from '#bridge/is-web-client.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import { usePermissions } from '#renderer/access/use-permissions.ts'
import { WaitingOrders } from '#renderer/online/waiting-orders.tsx'
import { Alert } from '#renderer/ui/alert.tsx'
import { Badge } from '#renderer/ui/badge.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { classes } from '#renderer/ui/classes.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { EmptyState } from '#renderer/ui/empty-state.tsx'
import { useT } from '#renderer/ui/language.ts'
import { BusyLine } from '#renderer/ui/loading.tsx'
import { Page, PageHeader } from '#renderer/ui/page.tsx'
import { RefreshButton } from '#renderer/ui/refresh-button.tsx'
import { useRequest } from '#renderer/ui/use-request.ts'
import { EARLIER, earlierLast, isEarlier } from './earlier-orders.ts'
import { EarlierOrdersSection } from './earlier-orders-section.tsx'
import { moneyActions } from './money-actions.ts'
import { createOrderBoard, isLocked, type OrderBoard } from './order-board.ts'
import { OrderCard } from './order-card.tsx'
import { orderLabels, STATUS_LABEL } from './order-labels.ts'
import { advanceOf, openFirst, type Variant } from './order-view.ts'
import { QuestionDialog } from './question-dialog.tsx'
import { useQuestion } from './use-question.ts'
import { useResume } from './use-resume.ts'

interface OrdersPageProps {
  readonly actor: AuthenticatedUser
  readonly variant: Variant
}

/**
 * With satisfies, a variant that lacks an entry here fails to compile. The icon is used only for
 * the empty state.
 */
const VARIANTS = {
  orders: { caption: orderLabels.restaurant, title: orderLabels.orders, Icon: ReceiptText },
  kitchen: { caption: orderLabels.restaurant, title: orderLabels.kitchenDisplay, Icon: ChefHat },
  incoming: { caption: orderLabels.store, title: orderLabels.incomingOrders, Icon: Inbox },
} satisfies Record<Variant, unknown>

/**
 * Taken off the client once, when the module loads, and called without it as receiver, so these
 * functions must not depend on "this".
 */
const { listForKitchen, listOpen, setStatus, dismiss, putAway } = ipcClient.restaurantOrders
const listNewFirst = async () => earlierLast(await listForKitchen())
/**
 * Orders that are completed or cancelled go below the open ones before earlierLast gets the list.
 * The kitchen's list skips that step.
 */
const listOpenFirst = async () => earlierLast(openFirst(await listOpen()))

/** The open orders: at the café's counter, on its kitchen display, or as they come in to a store. */
export function OrdersPage({ actor, variant }: OrdersPageProps) {
  const t = useT()
  const { may } = usePermissions(actor)
  const isKitchen = variant === 'kitchen'
  // Taking money needs a register: neither the kitchen display nor a web client qualifies,
  // whatever the user's permissions. It governs both the money actions on a card and whether the
  // board gets the list of online orders.
  const mayCheckOut = !isKitchen && !isWebClient && may('sales.complete')
  // React keeps the result of the first render, so the board and its loaded orders survive later
  // renders. The loader and the online list are fixed at that moment too: a different variant
  // needs a fresh mount to get a board of its own.
  const [store] = useState(() =>
    createOrderBoard(
      { listOpen: isKitchen ? listNewFirst : listOpenFirst, setStatus },
      mayCheckOut ? ipcClient.onlineOrders.list : undefined,
    ),
  )
  const board = useStore(store)
  // Starts the watching after mount. What watch returns goes to React as the cleanup of the
  // effect, so the arrow function must keep returning it.
  useEffect(() => store.getState().watch(), [store])
  // Resolves to undefined on the kitchen display and in a web client without asking for the
  // status, and the notice of waiting orders then stays away.
  const online = useRequest(
    async () => (isKitchen || isWebClient ? undefined : await ipcClient.onlineOrders.status()),
    [],
  )
  // Both hooks receive the board's act, so confirmed actions and resumed orders run through the
  // same board as the other buttons. useResume also needs ask, which is why it comes second.
  const { ask, runConfirmed, open } = useQuestion(board.act)
  const resumeOf = useResume(board.act, ask)

  // Undefined until the first load succeeds. Earlier orders are left out because
  // EarlierOrdersSection shows them from the whole board, so the empty state below tests
  // board.orders: with only earlier orders left, this list is empty but the page is not.
  const orders = board.orders?.filter(order => !isEarlier(order))
  // Counts only the orders in the main grid. Before anything has loaded it is 0, which hides the
  // badge.
  const pending = orders?.filter(({ status }) => status === 'pending').length ?? 0
  const { caption, title, Icon } = VARIANTS[variant]
  return (
    <Page>
      <PageHeader overline={t(caption)} title={t(title)}>
        {/* in the header, where it doesn't push the cards down */}
        {pending > 0 && (
          <Badge tone="warn" className="h-8 text-large!">
            {t(STATUS_LABEL.pending)} <strong className="text-title">{pending}</strong>
          </Badge>
        )}
        {board.hasLoadFailed && <Alert>{t(orderLabels.loadFailed)}</Alert>}
        <RefreshButton size="large" request={{ isBusy: board.isLoading, reload: board.refresh }} />
      </PageHeader>
      {online.value?.waitingFor && <WaitingOrders of={online.value.waitingFor} />}
      {!board.orders && board.isLoading && <BusyLine className="late">{t(common.loading)}</BusyLine>}
      {board.orders?.length === 0 && !board.hasLoadFailed && (
        <EmptyState icon={<Icon />} title={t(orderLabels.noOrders)} hint={t(orderLabels.noOrdersHint)} />
      )}
      <div className="order-cards">
        {/* not stretched: a tall new card would move the buttons of those beside it */}
        <div
          className={classes(
            'grid items-start',
            isKitchen
              ? 'grid-cols-[repeat(auto-fill,minmax(18.5rem,1fr))] gap-3'
              : 'grid-cols-[repeat(auto-fill,minmax(20rem,1fr))] gap-4',
          )}
        >
          {orders?.map(order => (
            <OrderCard
              key={order.id}
              order={order}
              variant={variant}
              nowMs={board.checkedAtMs}
              isLocked={isLocked(board, order.id)}
              money={mayCheckOut ? moneyActions(order, runConfirmed) : undefined}
              resume={isKitchen ? undefined : resumeOf(order)}
              advance={may('sales.complete') ? advanceOf(order.status, variant) : undefined}
              onAdvance={({ steps }) => board.advance(order, steps)}
              onDismiss={
                isKitchen && order.status === 'cancelled' && may('sales.complete')
                  ? () => board.act(order, async () => void (await dismiss(order.id)))
                  : undefined
              }
            />
          ))}
        </div>
        {EARLIER.map(placedBefore => (
          <EarlierOrdersSection
            key={placedBefore}
            placedBefore={placedBefore}
            board={board}
            variant={variant}
            putAway={may('sales.complete') ? putAway : undefined}
          />
        ))}
      </div>
      <RefusalNotice board={board} />
      {open && <QuestionDialog {...open} />}
    </Page>
  )
}

/** At the foot of the window: in sight however far the list is scrolled, and moving no card. */
function RefusalNotice({ board }: { readonly board: OrderBoard }) {
  const t = useT()
  // Comes after the hook, since React requires the same hooks on each render.
  if (!board.refusal) return null
  const { orderId, heading, message } = board.refusal
  // The close button is disabled while the refused order is locked.
  return (
    <div className="sticky bottom-4 mt-auto flex items-center gap-3 rounded-medium border border-bad bg-bad-soft pe-3 text-large shadow-high *:first:grow">
      <Alert title={t(heading)}>{t(message)}</Alert>
      <Button size="large" disabled={isLocked(board, orderId)} onClick={board.dismissRefusal}>
        {t(common.close)}
      </Button>
    </div>
  )
}
