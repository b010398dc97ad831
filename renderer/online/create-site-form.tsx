/*
 * Collects the name and web address of a new site and passes them on once the address is known to
 * be free. The address follows the name until the user edits it. Each new address is checked after
 * a pause, and `slugState` turns the answer into the state that both the field and the create
 * button go by. Creating itself is left to the parent.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { BusinessTrack } from '#contract/business-track.ts'
import type { ProvisionSiteInput } from '#contract/online.ts'
import { Button } from '#renderer/ui/button.tsx'
import { TextField } from '#renderer/ui/form-fields.tsx'
import { useT } from '#renderer/ui/language.ts'
import { Card } from '#renderer/ui/page.tsx'
import { useRequest } from '#renderer/ui/use-request.ts'
import { site, textsFor } from './site-labels.ts'
import { checkSlug, slugState } from './slug-check.ts'
import { SlugField } from './slug-field.tsx'
import { suggestSlug } from './suggest-slug.ts'

/**
 * Counts from the last change of the address, so that typing a name doesn't send a check for each
 * letter.
 */
const CHECK_PAUSE_MS = 400
const SHORTEST_NAME = 2

interface CreateSiteFormProps {
  readonly track: BusinessTrack | null
  readonly baseDomain: string
  readonly isCreating: boolean
  /**
   * Blocks sending only; `isCreating` also locks the fields and changes the button's label.
   */
  readonly isBusy: boolean
  readonly onCreate: (input: ProvisionSiteInput) => void
}

export function CreateSiteForm({ track, baseDomain, isCreating, isBusy, onCreate }: CreateSiteFormProps) {
  const t = useT()
  const [name, setName] = useState('')
  const [ownSlug, setOwnSlug] = useState<string>()
  // Only undefined falls back to the suggestion. An address the user has emptied stays empty
  // instead of being filled in again from the name.
  const slug = ownSlug ?? suggestSlug(name)
  const check = useRequest(() => checkSlug(ipcClient.onlineSite.checkSlug, slug), [slug], CHECK_PAUSE_MS)
  // While a check is running its old value is withheld, as it may belong to the address before.
  const state = slugState(slug, check.isBusy ? undefined : check.value)
  // The state must be an object, which carries the answer, and not one of its other forms. The
  // name is measured trimmed: " A " has length 1 and is refused, "AB" is enough.
  const canCreate =
    !isBusy && typeof state === 'object' && state.isAvailable && name.trim().length >= SHORTEST_NAME
  return (
    <Card className="max-w-3xl">
      <form
        noValidate
        className="flex flex-col gap-5 p-5"
        onSubmit={event => {
          event.preventDefault()
          // Checked here as well as on the button, so that no submit gets past the conditions.
          if (canCreate) onCreate({ slug, name: name.trim() })
        }}
      >
        <div>
          <h2 className="text-large font-semibold">{t(site.createTitle)}</h2>
          <p className="text-quiet">{t(site.createHint)}</p>
        </div>
        <fieldset disabled={isCreating} className="flex min-w-0 flex-col gap-4">
          <TextField
            label={t(textsFor(track).nameField)}
            maxLength={120}
            value={name}
            onValueChange={setName}
          />
          <SlugField
            slug={slug}
            state={state}
            baseDomain={baseDomain}
            onChange={setOwnSlug}
            onRetry={check.reload}
          />
        </fieldset>
        <div className="flex flex-wrap items-center gap-x-4 gap-y-2">
          <Button type="submit" look="primary" className="min-w-36" disabled={!canCreate}>
            {t(isCreating ? site.creating : site.create)}
          </Button>
          {/* there from the start, so that the form doesn't move when it is sent */}
          <p className="min-w-64 flex-1 text-small text-quiet">{t(site.creatingTakesTime)}</p>
        </div>
      </form>
    </Card>
  )
}
