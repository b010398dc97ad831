import { create } from 'zustand'

/** Counts how often this window has changed the company's details: whoever depends on them asks again. */
export const useCompanyChanges = create(() => 0)
