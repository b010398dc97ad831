import type { AuthenticatedUser } from '#contract/access.ts'
import type { AiConfig, AiCredentials } from '#contract/assistant.ts'
import { recordChange } from '#main/access/index.ts'
import { type Db, type Handled, recordDiagnostic, SettingsRepository } from '#main/runtime/index.ts'
import { decryptApiKey, encryptApiKey } from './api-key-encryption.ts'

const DEFAULT_BASE_URL = 'http://localhost:20128/v1'
const DEFAULT_MODEL = 'gpt-4o-mini'

type NewConfig = Handled<AiCredentials, 'enabled' | 'baseUrl' | 'apiKey' | 'model'>

/** How the assistant reaches its provider. */
export class AssistantSettingsService {
  readonly #db: Db
  readonly #settings: SettingsRepository
  readonly #installationFile: string

  constructor(db: Db, installationFile: string) {
    this.#db = db
    this.#settings = new SettingsRepository(db)
    this.#installationFile = installationFile
  }

  /** The configuration for the screens, without the API key. */
  getAiConfig(): AiConfig {
    const { apiKey, ...config } = this.getAiCredentials()
    return { ...config, apiKeyConfigured: apiKey !== '', apiKeyMasked: apiKey && '***' }
  }

  /** For the assistant alone. */
  getAiCredentials(): AiCredentials {
    return {
      enabled: this.#settings.get('ai.enabled') === 'true',
      baseUrl: this.#settings.get('ai.baseUrl') ?? DEFAULT_BASE_URL,
      apiKey: decryptApiKey(this.#settings.get('ai.apiKey') ?? '', this.#installationFile),
      model: this.#settings.get('ai.model') ?? DEFAULT_MODEL,
    }
  }

  updateAiConfig({ enabled, baseUrl, apiKey, model }: NewConfig, actor: AuthenticatedUser): AiConfig {
    const encryptedKey = encryptApiKey(apiKey, this.#installationFile)
    this.#db.transaction(tx => {
      this.#settings.set(tx, 'ai.enabled', String(enabled))
      this.#settings.set(tx, 'ai.baseUrl', baseUrl)
      this.#settings.set(tx, 'ai.apiKey', encryptedKey)
      this.#settings.set(tx, 'ai.model', model)
      recordChange(tx, {
        actor,
        action: 'settings.ai.update',
        entity: 'AppSetting',
        entityId: 'ai',
        newValue: { enabled, model },
      })
    })
    recordDiagnostic('info', 'ai', `AI config updated: enabled=${enabled}, model=${model}`)
    return this.getAiConfig()
  }
}
