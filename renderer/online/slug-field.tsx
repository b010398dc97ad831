/*
 * Lets the user type the name that makes up the first part of a site's address and tells below it
 * what is known of that name. The parent owns both the name and the check: typed text goes up
 * through `onChange`, and comes back as `slug` with a matching `state`. SlugNote turns that state
 * into nothing, a waiting text, a tick or a problem.
 */
import { Check, X } from 'lucide-react'
import { common } from '#renderer/ui/common-labels.ts'
import { Field } from '#renderer/ui/field.tsx'
import { Input } from '#renderer/ui/input.tsx'
import { useT } from '#renderer/ui/language.ts'
import { site } from './site-labels.ts'
import { type slugState, typedSlug } from './slug-check.ts'

interface SlugFieldProps {
  readonly slug: string
  /**
   * Undefined for a name too short to check, 'checking' until there is an answer for this very
   * name, then the answer itself.
   */
  readonly state: ReturnType<typeof slugState>
  readonly baseDomain: string
  /**
   * Gets the text after typedSlug has cleaned it: typing "My Cafe" arrives as "mycafe".
   */
  readonly onChange: (slug: string) => void
  readonly onRetry: () => void
}

/** The site's name within its address, and whether it is still free. */
export function SlugField({ slug, state, baseDomain, onChange, onRetry }: SlugFieldProps) {
  const t = useT()
  return (
    <Field
      label={t(site.siteAddress)}
      hint={
        // always one line high, so that the button below stays in place
        <span
          role="status"
          className="block min-h-5 *:flex *:items-center *:gap-1.5 [&_svg]:size-4 [&_svg]:shrink-0"
        >
          <SlugNote state={state} onRetry={onRetry} />
        </span>
      }
    >
      {control => (
        <div dir="ltr" className="flex items-center gap-1.5 text-quiet rtl:justify-end">
          https://
          <Input
            {...control}
            className="max-w-64"
            placeholder="mycafe"
            autoComplete="off"
            spellCheck={false}
            maxLength={40}
            value={slug}
            onChange={event => onChange(typedSlug(event.target.value))}
          />
          <span className="wrap-anywhere">.{baseDomain}</span>
        </div>
      )}
    </Field>
  )
}

/**
 * The order of the checks matters: undefined and 'checking' must be ruled out before the fields of
 * an answer can be read.
 */
function SlugNote({ state, onRetry }: Pick<SlugFieldProps, 'state' | 'onRetry'>) {
  const t = useT()
  if (state === undefined) return null
  if (state === 'checking') return t(site.checking)
  if (state.isAvailable)
    return (
      <span className="text-good">
        <Check aria-hidden />
        {t(site.available)}
      </span>
    )
  // Retry is offered only when the check itself failed. A name that was refused shows its reason
  // alone.
  return (
    <span className="text-bad">
      <X aria-hidden />
      {state.problem && t(state.problem)}
      {state.hasFailed && (
        <button type="button" className="font-medium underline" onClick={onRetry}>
          {t(common.retry)}
        </button>
      )}
    </span>
  )
}
