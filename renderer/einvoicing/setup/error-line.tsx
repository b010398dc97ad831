import { Alert } from '#renderer/ui/alert.tsx'
import { InSight } from '../in-sight.tsx'
import { formatZatcaError } from './error-hints.ts'

/** Why a step failed. Each line takes its own direction: a hint and the answer under it may differ in language. */
export const ErrorLine = ({ text }: { readonly text: string | undefined }) =>
  text && (
    <InSight>
      <Alert>
        <span className="block whitespace-pre-line [unicode-bidi:plaintext]">{formatZatcaError(text)}</span>
      </Alert>
    </InSight>
  )
