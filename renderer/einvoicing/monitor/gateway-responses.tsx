/*
 * Draws the delivery attempts of one e-invoice as a list of small cards. Each card has a line of
 * facts about the attempt, then its errors, then its warnings. The responses are drawn in the
 * order they come in, since nothing is sorted here, and an empty list gives a short note instead.
 */
import type { ZatcaAnswerMessage, ZatcaMonitorResponse } from '#contract/zatca-monitor.ts'
import { Badge, type Tone } from '#renderer/ui/badge.tsx'
import { TextLines } from '../text-lines.tsx'
import { when } from './monitor-texts.ts'

/**
 * Keyed by the contract's own outcomes, so a new outcome fails to compile until it has a label,
 * and the lookup in Attempt needs no fallback.
 */
const OUTCOMES: Readonly<Record<ZatcaMonitorResponse['outcome'], { label: string; tone: Tone }>> = {
  accepted: { label: 'قُبلت', tone: 'good' },
  rejected: { label: 'رُفضت', tone: 'bad' },
  failed: { label: 'تعذّر الإرسال', tone: 'warn' },
}

interface GatewayResponsesProps {
  readonly responses: readonly ZatcaMonitorResponse[]
}

/** Every attempt to deliver one e-invoice, oldest first. */
export const GatewayResponses = ({ responses }: GatewayResponsesProps) => (
  <div>
    <h4 className="mb-2 font-semibold">{`ردود الهيئة (${responses.length})`}</h4>
    {responses.length === 0 && <p className="text-quiet">لم تُرسل بعد.</p>}
    <ol className="flex flex-col gap-2">
      {responses.map(response => (
        <Attempt key={`${response.attempt} ${response.at}`} {...response} />
      ))}
    </ol>
  </div>
)

function Attempt(response: ZatcaMonitorResponse) {
  const { attempt, at, outcome, httpStatus, zatcaStatus, validationStatus, error } = response
  const { label, tone } = OUTCOMES[outcome]
  // An accepted attempt shows no failure line even if it carries an error text. The result is a
  // list in both cases, so that it can be spread in front of the marked errors.
  const failure = error && outcome !== 'accepted' ? [error] : []
  return (
    <li className="flex flex-col gap-1 rounded-small border px-3 py-2 text-small">
      <p className="flex flex-wrap items-center gap-x-3 gap-y-1 text-quiet tabular-nums">
        <bdi className="font-medium text-ink">#{attempt}</bdi>
        <span>{when(at)}</span>
        <Badge tone={tone}>{label}</Badge>
        {httpStatus ? <bdi>HTTP {httpStatus}</bdi> : null}
        {zatcaStatus && <bdi>{zatcaStatus}</bdi>}
        {validationStatus && <bdi>{validationStatus}</bdi>}
      </p>
      <TextLines className="text-bad" lines={[...failure, ...marked('✖', response.errors)]} />
      <TextLines className="text-warn" lines={marked('⚠', response.warnings)} />
    </li>
  )
}

/**
 * A message 'Bad total' with code 'X1' becomes '✖ X1: Bad total'; without a code it is '✖ Bad
 * total', with no stray colon.
 */
const marked = (mark: string, messages: readonly ZatcaAnswerMessage[]): string[] =>
  messages.map(({ code, message }) => `${mark} ${code ? `${code}: ` : ''}${message}`)
