/*
 * Shows a bell with the number of unread notifications and a popover to read, mark and dismiss
 * them. The list lives in the shell store: buttons call the store's actions, and the changed list
 * comes back through the subscription to update badge, header and entries together. Nothing is
 * kept in local state here.
 */
import { Bell } from 'lucide-react'
import { Popover } from 'radix-ui'
import { Button } from '#renderer/ui/button.tsx'
import { classes } from '#renderer/ui/classes.ts'
import { IconButton } from '#renderer/ui/icon-button.tsx'
import { fill, type Label, useT } from '#renderer/ui/language.ts'
import { shellUi } from './labels.ts'
import type { ShellNotification } from './shell-notifications.ts'
import { useShellStore } from './shell-store.ts'

/**
 * Keyed by the notification's own level type, so a new level doesn't compile until it has a label
 * in both languages.
 */
const LEVELS: Readonly<Record<ShellNotification['level'], Label>> = {
  info: { en: 'Info', ar: 'معلومة' },
  warning: { en: 'Warning', ar: 'تنبيه' },
}

/** The bell button and its popover of system notifications. */
export function NotificationsPanel() {
  const t = useT()
  // The selector hands out the stored array itself, and the filtering happens outside it. A
  // selector that built a new array on each call would look changed every time the store compares
  // results.
  const notifications = useShellStore(state => state.notifications)
  const markAllNotificationsRead = useShellStore(state => state.markAllNotificationsRead)
  // Drives three things: with three notifications and one of them read, the badge and the button's
  // label both say 2, and "mark all read" is offered. At 0 the badge and that button disappear,
  // though the list stays.
  const unread = notifications.filter(one => !one.read).length
  return (
    <Popover.Root>
      <Popover.Trigger asChild>
        <IconButton
          label={fill(t(shellUi.openNotifications), { count: unread })}
          hint={t(shellUi.notifications)}
        >
          <Bell aria-hidden />
          {unread > 0 && (
            <span className="absolute inset-e-0.5 top-0.5 min-w-4 rounded-full bg-bad px-1 text-center text-tiny leading-4 font-semibold text-on-bad tabular-nums">
              {unread}
            </span>
          )}
        </IconButton>
      </Popover.Trigger>
      <Popover.Portal>
        <Popover.Content
          align="end"
          sideOffset={6}
          collisionPadding={8}
          aria-label={t(shellUi.notifications)}
          // these buttons unmount when clicked, so keep the focus in the popover
          onClick={event => event.currentTarget.focus()}
          className="z-40 w-92 max-w-[calc(100vw-1rem)] overflow-hidden rounded-medium border bg-raised shadow-high outline-none"
        >
          <header className="flex h-12 items-center justify-between border-b ps-4 pe-2">
            <h2 className="font-semibold">{t(shellUi.notifications)}</h2>
            {unread > 0 && (
              <Button look="ghost" size="small" onClick={markAllNotificationsRead}>
                {t(shellUi.markAllRead)}
              </Button>
            )}
          </header>
          {notifications.length === 0 ? (
            <p className="px-4 py-10 text-center text-quiet">{t(shellUi.noShellNotifications)}</p>
          ) : (
            <ul className="max-h-80 divide-y overflow-y-auto">
              {notifications.map(one => (
                <Entry key={one.id} notification={one} />
              ))}
            </ul>
          )}
        </Popover.Content>
      </Popover.Portal>
    </Popover.Root>
  )
}

/**
 * The two buttons are independent. An unread entry offers "read" and a dismissible one "dismiss",
 * so an entry that has been read and can't be dismissed has no buttons at all.
 */
function Entry({ notification }: { readonly notification: ShellNotification }) {
  // Title and message hold both languages and are translated on render, so existing entries follow
  // a change of language.
  const { id, level, title, message, read, dismissible } = notification
  const t = useT()
  // Read without subscribing, because only actions are taken from the store. An entry re-renders
  // through its notification prop, so don't read changing data this way.
  const { markNotificationRead, dismissNotification } = useShellStore.getState()
  return (
    <li className={classes('flex gap-3 py-3 ps-4 pe-2', read ? 'text-quiet' : 'bg-accent-soft')}>
      <div className="min-w-0 grow">
        <h3 className="font-semibold">{t(title)}</h3>
        <p className="text-small">{t(message)}</p>
        <p
          className={classes(
            'mt-1 text-tiny font-medium uppercase',
            level === 'warning' ? 'text-warn' : 'text-quiet',
          )}
        >
          {t(LEVELS[level])}
        </p>
      </div>
      <div className="flex shrink-0 flex-col items-end">
        {!read && (
          <Button look="ghost" size="small" onClick={() => markNotificationRead(id)}>
            {t(shellUi.read)}
          </Button>
        )}
        {dismissible && (
          <Button look="ghost" size="small" onClick={() => dismissNotification(id)}>
            {t(shellUi.dismiss)}
          </Button>
        )}
      </div>
    </li>
  )
}
