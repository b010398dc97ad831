import { z } from 'zod'

// Schemas compile themselves unless told otherwise before they are built, and the page's policy forbids that.
z.config({ jitless: true })
