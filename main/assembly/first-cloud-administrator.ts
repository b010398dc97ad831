import { loginInputSchema } from '#contract/access.ts'
import type { AccessServices } from '#main/access/index.ts'

const SHORTEST_PASSWORD = 12

/**
 * Creates a hosted workspace's first administrator from the environment, if it has none. Returns whether the
 * environment could do the same for another database.
 */
export async function createFirstCloudAdministrator(
  { bootstrap }: AccessServices,
  environment: Record<string, string | undefined> = process.env,
): Promise<boolean> {
  const { KOLVEN_ADMIN_USER: username, KOLVEN_ADMIN_PASSWORD: password = '' } = environment
  delete environment.KOLVEN_ADMIN_PASSWORD // whatever the process starts later must not inherit it
  const checked = loginInputSchema.safeParse({ username, password })
  const isLongEnough = password.length >= SHORTEST_PASSWORD
  if (!bootstrap.status().required) return checked.success && isLongEnough
  if (!username || !isLongEnough)
    throw new Error('First cloud startup requires administrator credentials (12+ character password)')
  if (!checked.success)
    throw new Error(
      `KOLVEN_ADMIN_USER and its password could never sign in: ${checked.error.issues[0]?.message}`,
    )
  await bootstrap.createAdministrator({ ...checked.data, displayName: checked.data.username })
  return true
}
