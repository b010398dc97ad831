/*
 * Builds refusals with fixed Arabic texts, a new one at each call; the last also quotes the
 * failure that stopped the copy.
 */
import { type AuthDomainError, refusal } from '#contract/domain-error.ts'

export const noHosting = (): AuthDomainError => refusal('تعذر إتمام النقل. تواصل مع الدعم.')

export const tooLarge = (): AuthDomainError =>
  refusal('حجم البيانات يحتاج نقلًا بإشراف الدعم؛ احتُفظ بالنسخة المحلية.')

export const noSnapshot = (failure: unknown): AuthDomainError =>
  refusal(`تعذر نسخ قاعدة بيانات المحل للنقل (${failure instanceof Error ? failure.message : failure}).`)
