import { z } from 'zod'

// zod compiles schemas with eval, which the page's CSP forbids. This must run before any schema is built.
z.config({ jitless: true })
