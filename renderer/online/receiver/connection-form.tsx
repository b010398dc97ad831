/*
 * Draws the form for the address and token of the orders server, with buttons to save, test, start
 * or stop receiving, and sync. What is typed, the busy flag and the actions come from the receiver
 * hook, while the saved facts come from the status, and the two meet here. Permissions decide
 * which parts are drawn at all.
 */
import { ORDERING_PLATFORM_URL } from '#common/deployment.ts'
import type { OnlineOrdersStatus } from '#contract/online.ts'
import type { PermissionKey } from '#contract/permissions.ts'
import { Button } from '#renderer/ui/button.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { Field } from '#renderer/ui/field.tsx'
import { Input } from '#renderer/ui/input.tsx'
import { useT } from '#renderer/ui/language.ts'
import { receiver as labels } from './receiver-labels.ts'
import type { useReceiver } from './use-receiver.ts'

interface ConnectionFormProps {
  readonly receiver: ReturnType<typeof useReceiver>
  readonly status: OnlineOrdersStatus
  readonly may: (permission: PermissionKey) => boolean
}

export function ConnectionForm({ receiver, status, may }: ConnectionFormProps) {
  const t = useT()
  const { address, setAddress, token, setToken, isBusy, save, test, syncNow } = receiver
  // Facts that the status leaves out count as off or not saved, so testing and starting stay
  // disabled until it reports a saved token.
  const { enabled = false, tokenSet = false, serverUrl, tokenHint, active } = status
  // Covers the fields and the first three buttons. Syncing hangs on a separate permission, so some
  // users see only that button and others see only the rest.
  const mayManage = may('settings.manage')
  // The two escapes are a left-to-right isolate and its end. They keep the hint from being
  // reordered inside Arabic text. The label for a missing token brings its own parentheses, so
  // none are added in that case.
  const tokenState = tokenSet ? `(${t(labels.tokenSaved)} \u2066${tokenHint}\u2069)` : t(labels.tokenNotSet)
  // The buttons go by the saved status and not by the typed text: a token that was just pasted
  // must be saved before Test and Start become available.
  return (
    <form
      noValidate
      className="flex flex-col gap-4"
      onSubmit={event => {
        // Without this the browser would submit the form itself and reload the page.
        event.preventDefault()
        // Called without a change, so the request says nothing about receiving. The start and stop
        // button passes the opposite of enabled, and that call saves the typed address and token
        // too.
        void save()
      }}
    >
      {mayManage && (
        <div className="grid gap-x-5 gap-y-4 lg:grid-cols-2">
          <Field label={t(labels.serverAddress)}>
            {control => (
              <Input
                {...control}
                dir="ltr"
                className="rtl:text-right"
                autoComplete="off"
                spellCheck={false}
                maxLength={300}
                placeholder={ORDERING_PLATFORM_URL}
                value={address}
                onChange={event => setAddress(event.target.value)}
              />
            )}
          </Field>
          <Field
            label={
              <>
                {t(labels.token)} <bdi className="font-normal text-quiet">{tokenState}</bdi>
              </>
            }
          >
            {control => (
              <Input
                {...control}
                type="password"
                autoComplete="off"
                maxLength={300}
                placeholder={t(labels.pasteToken)}
                value={token}
                onChange={event => setToken(event.target.value)}
              />
            )}
          </Field>
        </div>
      )}
      <div className="flex flex-wrap gap-2">
        {mayManage && (
          <>
            <Button type="submit" disabled={isBusy}>
              {t(common.save)}
            </Button>
            <Button disabled={isBusy || !tokenSet} onClick={test}>
              {t(labels.test)}
            </Button>
            <Button
              look={enabled ? 'outline' : 'primary'}
              disabled={isBusy || !tokenSet || !serverUrl}
              onClick={() => save({ enabled: !enabled })}
            >
              {t(enabled ? labels.stop : labels.start)}
            </Button>
          </>
        )}
        {may('sales.complete') && (
          <Button disabled={isBusy || !active} onClick={syncNow}>
            {t(labels.syncNow)}
          </Button>
        )}
      </div>
    </form>
  )
}
