/*
 * Keeps the onboarding journal in the audit log table. Writing scrubs the fields, packs step and
 * outcome into one action text and mirrors the row to the diagnostic log; reading undoes the
 * packing and tolerates rows of another form.
 */
import { desc, eq } from 'drizzle-orm'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { ZatcaJournalEntry, ZatcaJournalOutcome, ZatcaJournalStep } from '#contract/zatca-onboarding.ts'
import { reasonOf } from '#main/einvoice/index.ts'
import { type Db, type Reader, recordDiagnostic } from '#main/runtime/index.ts'
import { zatcaAuditLogs } from '../tables.ts'
import { scrub } from './scrub.ts'

const ENTITY = 'ZatcaOnboarding'
/**
 * Stored in place of a null device and turned back into null on reading.
 */
const NO_DEVICE = '-'
const LOGGED_DETAIL = 900
const NEWEST = 1000

/** Who does which step on which device. */
export interface JournalSubject {
  readonly user: AuthenticatedUser
  readonly step: ZatcaJournalStep
  readonly deviceId: string | null
  readonly environment: string | null
}

/** Writes one row and one log line. Never throws: a certificate must not be lost over its journal row. */
export function journal(
  db: Db,
  { user, step, deviceId, environment }: JournalSubject,
  outcome: ZatcaJournalOutcome,
  fields: Readonly<Record<string, unknown>>,
): void {
  // Environment and actor come first, so they survive the cut of the log line at 900 characters.
  // The table row keeps the whole detail.
  const detail = JSON.stringify(
    scrub({ environment, actor: { id: user.id, name: user.displayName }, ...fields }),
  )
  const action = `onboarding.${step}.${outcome}`
  const entityId = deviceId ?? NO_DEVICE
  try {
    db.transaction(tx => {
      tx.insert(zatcaAuditLogs).values({ entity: ENTITY, entityId, action, detail }).run()
    })
  } catch (failure) {
    recordDiagnostic('warn', 'zatca', `onboarding journal write failed: ${reasonOf(failure)}`)
  }
  // Written even when the row could not be stored, so the step still leaves a trace.
  const level = outcome === 'fail' || outcome === 'refused' ? 'warn' : 'info'
  recordDiagnostic(level, 'zatca', `${action} device=${entityId} ${detail.slice(0, LOGGED_DETAIL)}`)
}

/** The newest rows, newest first. */
export const readJournal = (db: Reader): ZatcaJournalEntry[] =>
  db
    .select()
    .from(zatcaAuditLogs)
    .where(eq(zatcaAuditLogs.entity, ENTITY))
    .orderBy(desc(zatcaAuditLogs.id))
    .limit(NEWEST)
    .all()
    .map(({ id, at, entityId, action, detail }) => ({
      id,
      at,
      deviceId: entityId === NO_DEVICE ? null : entityId,
      ...stepAndOutcome(action),
      detail: parsedDetail(detail),
    }))

function stepAndOutcome(action: string): Pick<ZatcaJournalEntry, 'step' | 'outcome'> {
  // The greedy `.+` keeps dots inside a step: 'onboarding.device.create.refused' gives
  // 'device.create' and 'refused'. An action that doesn't match becomes the step as a whole, with
  // outcome 'ok'.
  const [, step = action, outcome = 'ok'] = /^onboarding\.(.+)\.(start|ok|fail|refused)$/.exec(action) ?? []
  // safe cast: the pattern lets only the four outcomes through
  return { step, outcome: outcome as ZatcaJournalOutcome }
}

function parsedDetail(text: string): ZatcaJournalEntry['detail'] {
  try {
    // `Object` makes sure of an object even for bare JSON values: null becomes an empty one.
    return text ? Object(JSON.parse(text)) : {}
  } catch {
    return { raw: text }
  }
}
