import { z } from 'zod'

/** Made by the screen, once for each press: a request that is sent again under its key is answered, not repeated. */
export const requestKeySchema = z.uuid()
