import { bringIntoView } from './bring-into-view.ts'
import { focusField } from './field-focus.ts'

const CANDIDATES = '[aria-invalid=true], [aria-required=true], [data-missing=true] input'

/**
 * As the `ref` of a form's refusal, it goes to the first field that is wrong or missing when the refusal appears. Of a
 * group of fields with `data-missing`, any would do.
 */
export function goToMissingField(refusal: HTMLElement | null): void {
  bringIntoView(refusal)
  const fields = refusal?.closest('form')?.querySelectorAll<HTMLInputElement>(CANDIDATES) ?? []
  focusField([...fields].find(field => !field.matches(':disabled') && isMissing(field)))
}

/** A required field that is filled in can still be marked as wrong. */
const isMissing = ({ ariaInvalid, ariaRequired, value }: HTMLInputElement): boolean =>
  ariaInvalid === 'true' || ariaRequired !== 'true' || !value.trim()
