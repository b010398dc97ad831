import { existsSync, mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

const UNLOCKED = '[ ! -e "$kept" ] || { echo "[/1]"; echo "secret = $(cat "$kept")"; }'

/**
 * Puts a scripted `secret-tool` into a folder, with a keyring of its own; `search` is the script of its search command.
 * Whoever uses it starts with the environment.
 */
export function installTestSecretTool(folder: string, search = UNLOCKED) {
  mkdirSync(folder, { recursive: true })
  const kept = join(folder, 'kept-')
  // the account is the last argument of both commands
  const script = `#!/bin/sh\nfor account; do :; done\nkept="${kept}$account"\nif [ "$1" = store ]; then cat > "$kept"; else ${search}; fi\n`
  writeFileSync(join(folder, 'secret-tool'), script, { mode: 0o755 })
  return {
    environment: {
      PATH: `${folder}:${process.env.PATH}`,
      DBUS_SESSION_BUS_ADDRESS: 'unix:path=/nowhere',
    },
    hasSecret: () => existsSync(`${kept}master-key`),
  }
}
