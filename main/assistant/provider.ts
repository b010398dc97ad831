import { z } from 'zod'
import type { AiCredentials, AiMessage } from '#contract/assistant.ts'
import { exchange, reasonOf } from '#main/runtime/index.ts'

const TIMEOUT_MS = 30_000
/** The longest completion, 4,000 tokens, takes about 50 KB. */
const MAX_ANSWER_LENGTH = 1_000_000

/** The fields of the chat-completions API that we use. */
interface ChatRequest {
  readonly model: string
  readonly messages: readonly AiMessage[]
  readonly max_tokens: number
  readonly temperature?: number
}

const count = z.int().nullish()
const answerSchema = z.object({
  choices: z
    .array(
      z.object({
        message: z.object({ content: z.string().nullish() }).nullish(),
        finish_reason: z.string().nullish(),
      }),
    )
    .nullish(),
  model: z.string().nullish(),
  usage: z.object({ prompt_tokens: count, completion_tokens: count, total_tokens: count }).nullish(),
})
type ChatAnswer = z.infer<typeof answerSchema>

const errorSchema = z.object({ error: z.object({ message: z.string() }) })

/** Sends one chat completion, and fails with a text that says why. The API key is in neither the answer nor the text. */
export async function askProvider(
  { baseUrl, apiKey }: AiCredentials,
  request: ChatRequest,
): Promise<ChatAnswer> {
  const withoutKey = (text: string) => text.replaceAll(apiKey, '***')
  const { ok, status, statusText, text } = await exchange(completionsUrl(baseUrl), {
    method: 'POST',
    headers: { authorization: `Bearer ${apiKey}` },
    body: request,
    timeoutMs: TIMEOUT_MS,
    longestAnswer: MAX_ANSWER_LENGTH,
  }).catch(failure => {
    throw new Error(withoutKey(reasonOf(failure)))
  })
  // the provider may repeat the key anywhere, and JSON may spell it in another way
  const answer = parsed(text, withoutKey)
  if (!ok) throw new Error(`${status} ${errorSchema.safeParse(answer).data?.error.message ?? statusText}`)
  const { data } = answerSchema.safeParse(answer)
  if (!data) throw new Error('The answer is no chat completion.')
  return data
}

function completionsUrl(baseUrl: string): string {
  const url = new URL(baseUrl)
  url.pathname = `${url.pathname.replace(/\/$/, '')}/chat/completions`
  // fetch refuses an address with a password, and quotes it
  url.username = ''
  url.password = ''
  return url.href
}

/** Undefined when the text is no JSON. */
function parsed(json: string, change: (text: string) => string): unknown {
  try {
    return JSON.parse(json, (_, value) => (typeof value === 'string' ? change(value) : value))
  } catch {
    return undefined
  }
}
