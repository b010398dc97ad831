import { z } from 'zod'

/** What a shop works as. Each track keeps a database of its own. */
export const businessTrackSchema = z.enum(['retail', 'cafe'])
export type BusinessTrack = z.infer<typeof businessTrackSchema>

/** A device has at most one business of each track. */
export const otherTrack = (track: BusinessTrack): BusinessTrack => (track === 'cafe' ? 'retail' : 'cafe')

/** How a shop's documents are laid out: a setting of the branch, which a track only presets. */
export const templateLayoutSchema = z.enum(['retail', 'cafe'])
export type TemplateLayout = z.infer<typeof templateLayoutSchema>

export const trackResultSchema = z.object({ track: businessTrackSchema.nullable() })
export type TrackResult = z.infer<typeof trackResultSchema>

export const setTrackInputSchema = z.object({ track: businessTrackSchema })
export type SetTrackInput = z.infer<typeof setTrackInputSchema>

export const setTrackResultSchema = z.object({ track: businessTrackSchema, restarting: z.boolean() })
export type SetTrackResult = z.infer<typeof setTrackResultSchema>
