import { z } from 'zod'
import type { AiCredentials, AiMessage } from '#contract/assistant.ts'
import { readText, reasonOf, waitAtMost } from '#main/runtime/index.ts'

const TIMEOUT_MS = 30_000
/** The longest completion, 4,000 tokens, takes about 50 KB. */
const LONGEST_ANSWER = 1_000_000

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
export async function askProvider(credentials: AiCredentials, request: ChatRequest): Promise<ChatAnswer> {
  const withoutKey = (text: string) => text.replaceAll(credentials.apiKey, '***')
  const limit = new AbortController()
  const answer = exchange(credentials, request, withoutKey, limit.signal).catch(failure => {
    throw new Error(withoutKey(reasonOf(failure)))
  })
  const ended = () => {}
  await waitAtMost(TIMEOUT_MS, answer.then(ended, ended))
  limit.abort(new Error(`Request timeout after ${TIMEOUT_MS} ms`))
  return answer
}

async function exchange(
  { baseUrl, apiKey }: AiCredentials,
  request: ChatRequest,
  withoutKey: (text: string) => string,
  signal: AbortSignal,
): Promise<ChatAnswer> {
  const response = await fetch(completionsUrl(baseUrl), {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${apiKey}` },
    body: JSON.stringify(request),
    redirect: 'error', // the headers hold a secret
    signal,
  })
  // the provider may repeat the key anywhere, and JSON may spell it in another way
  const answer = parsed(await readText(response, LONGEST_ANSWER), withoutKey)
  if (!response.ok) {
    const message = errorSchema.safeParse(answer).data?.error.message ?? response.statusText
    throw new Error(`${response.status} ${message}`)
  }
  const { data } = answerSchema.safeParse(answer)
  if (!data) throw new Error('The answer is no chat completion.')
  return data
}

function completionsUrl(baseUrl: string): URL {
  const url = new URL(baseUrl)
  url.pathname = `${url.pathname.replace(/\/$/, '')}/chat/completions`
  // fetch refuses an address with a password, and quotes it
  url.username = ''
  url.password = ''
  return url
}

/** Undefined when the text is no JSON. */
function parsed(json: string, change: (text: string) => string): unknown {
  try {
    return JSON.parse(json, (_, value) => (typeof value === 'string' ? change(value) : value))
  } catch {
    return undefined
  }
}
