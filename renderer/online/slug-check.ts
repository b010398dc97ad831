import type { SlugAnswer } from '#contract/online.ts'
import type { Label } from '#renderer/ui/language.ts'
import { errorText, siteError } from './site-errors.ts'

const SHORTEST = 3

interface SlugCheck {
  readonly slug: string
  readonly isAvailable: boolean
  /** Why it can't be had, or couldn't be checked. */
  readonly problem?: Label
  readonly hasFailed?: boolean
}

export const typedSlug = (text: string): string => text.toLowerCase().replace(/[^a-z0-9-]/g, '')

/** Asks whether a site's name is free; undefined for one that is too short to ask about. */
export async function checkSlug(
  ask: (slug: string) => Promise<SlugAnswer>,
  slug: string,
): Promise<SlugCheck | undefined> {
  if (slug.length < SHORTEST) return undefined
  try {
    const { available, problem } = await ask(slug)
    if (available) return { slug, isAvailable: true }
    const code = problem ?? 'SLUG_TAKEN'
    return { slug, isAvailable: false, problem: siteError(code) ?? { en: code, ar: code } }
  } catch (failure) {
    return { slug, isAvailable: false, problem: errorText(failure), hasFailed: true }
  }
}

/** What is known of the name in the field; an answer for an earlier one says nothing about it. */
export function slugState(slug: string, last: SlugCheck | undefined): SlugCheck | 'checking' | undefined {
  if (slug.length < SHORTEST) return undefined
  return last?.slug === slug ? last : 'checking'
}
