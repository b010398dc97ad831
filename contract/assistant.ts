/*
 * Describes what passes between the screens and the assistant's service: its configuration, a
 * health check and a completion. Each schema both checks the data and gives the TypeScript type,
 * and the channel table at the end ties them to their calls. The address and model name rules are
 * shared by what is saved and what is read back.
 */
import { z } from 'zod'
import { isoDateTimeSchema } from './building-blocks.ts'
import { defineChannels } from './channel.ts'

const MAX_MESSAGE_CONTENT_LENGTH = 5000
const MAX_TOTAL_CONTENT_LENGTH = 10_000
const MAX_RESPONSE_TOKENS = 4000

/**
 * Compared with the parsed host name, so port and path don't matter. The IPv6 form [::1] is not
 * among them and is refused.
 */
const LOCAL_HOSTS = ['localhost', '127.0.0.1']

/** The assistant's provider runs on this computer; what is asked never leaves it. */
export const localhostUrlSchema = z
  .url({ abort: true })
  .refine(
    address => LOCAL_HOSTS.includes(new URL(address).hostname.toLowerCase()),
    'URL must be localhost or 127.0.0.1 only',
  )

const modelName = z.string().min(1).max(100)
/**
 * Allows printable ASCII and everything from U+0080 on, which leaves out tabs, line breaks and
 * U+007F. Emoji pass, since both halves of a surrogate pair lie in the range.
 */
const configuredModelName = modelName.regex(
  /^[ -~\u0080-\uffff]*$/,
  'Model name must not contain control characters',
)

/**
 * What is read back has no field for the key, only whether one is set and a masked text to show.
 */
const aiConfigSchema = z.object({
  enabled: z.boolean(),
  baseUrl: localhostUrlSchema,
  apiKeyConfigured: z.boolean(),
  apiKeyMasked: z.string(),
  model: configuredModelName,
})
export type AiConfig = z.infer<typeof aiConfigSchema>

/**
 * The order of the key's checks matters: the limit of 500 counts the blanks around it, while the
 * minimum of 8 sees the trimmed text. An empty key is accepted.
 */
export const aiCredentialsSchema = z.object({
  enabled: z.boolean(),
  baseUrl: localhostUrlSchema,
  apiKey: z
    .string()
    .max(500)
    .trim()
    .refine(key => key === '' || key.length >= 8, 'API key must be at least 8 characters when provided')
    .regex(/^[ -\uffff]*$/, 'API key must not contain control characters'),
  model: configuredModelName,
})
export type AiCredentials = z.infer<typeof aiCredentialsSchema>

const aiMessageSchema = z.object({
  role: z.enum(['system', 'user', 'assistant']),
  content: z.string().min(1).max(MAX_MESSAGE_CONTENT_LENGTH),
})
export type AiMessage = z.infer<typeof aiMessageSchema>

/**
 * Counts UTF-16 units as the limit of a single message does, so an emoji counts as two.
 */
const totalLength = (messages: AiMessage[]) =>
  messages.reduce((length, message) => length + message.content.length, 0)

/**
 * Limits each message and also their sum: 5000 + 5000 passes, a further 1 does not. The optional
 * fields have no default, so a missing one stays undefined for the service to deal with.
 */
export const aiCompletionRequestSchema = z.object({
  messages: z
    .array(aiMessageSchema)
    .min(1)
    .refine(
      messages => totalLength(messages) <= MAX_TOTAL_CONTENT_LENGTH,
      `Total message content must not exceed ${MAX_TOTAL_CONTENT_LENGTH} characters`,
    ),
  model: modelName.optional(),
  temperature: z.number().min(0).max(2).optional(),
  maxTokens: z.int().min(1).max(MAX_RESPONSE_TOKENS).optional(),
})
export type AiCompletionRequest = z.infer<typeof aiCompletionRequestSchema>

const aiCompletionResponseSchema = z.object({
  content: z.string(),
  model: z.string(),
  finishReason: z.string().nullable(),
  usage: z.object({ promptTokens: z.int(), completionTokens: z.int(), totalTokens: z.int() }),
})
export type AiCompletionResponse = z.infer<typeof aiCompletionResponseSchema>

/**
 * Parsing gives a Date whichever form arrives, so the inferred type has a Date alone and a parsed
 * status can be parsed again.
 */
export const aiHealthStatusSchema = z.object({
  status: z.enum(['healthy', 'unhealthy', 'not_configured', 'auth_error', 'network_error']),
  message: z.string(),
  latency: z.number().optional(),
  // The service gives a date, which the JSON between the processes turns into its text.
  lastChecked: z.date().or(isoDateTimeSchema.transform(text => new Date(text))),
})
export type AiHealthStatus = z.infer<typeof aiHealthStatusSchema>

/**
 * Every call here is closed to browsers, and only the change of configuration counts as a write.
 * That change takes the key but answers with the same masked form as reading does.
 */
export const assistantChannels = defineChannels({
  aiGetConfig: {
    channel: 'ai:get-config',
    api: 'ai.getConfig',
    does: 'reads',
    browsers: 'closed',
    result: aiConfigSchema,
  },
  aiUpdateConfig: {
    channel: 'ai:update-config',
    api: 'ai.updateConfig',
    does: 'writes',
    browsers: 'closed',
    request: aiCredentialsSchema,
    result: aiConfigSchema,
  },
  aiCheckHealth: {
    channel: 'ai:check-health',
    api: 'ai.checkHealth',
    does: 'reads',
    browsers: 'closed',
    result: aiHealthStatusSchema,
  },
  aiComplete: {
    channel: 'ai:complete',
    api: 'ai.complete',
    does: 'reads',
    browsers: 'closed',
    request: aiCompletionRequestSchema,
    result: aiCompletionResponseSchema,
  },
})
