/*
 * Answers one completion request, or throws a refusal whose message fits the failure. Missing
 * settings are refused first; then the answer's optional fields get defaults, so callers receive a
 * string and numbers even from a sparse answer.
 */
import type { AiCompletionRequest, AiCompletionResponse, AiCredentials } from '#contract/assistant.ts'
import { AuthDomainError, refusal } from '#contract/domain-error.ts'
import { assistantMessages } from '#contract/messages/assistant-messages.ts'
import { recordDiagnostic, recordError } from '#main/runtime/index.ts'
import { missingSetting } from './missing-setting.ts'
import { askProvider } from './provider.ts'

export async function complete(
  credentials: AiCredentials,
  { messages, model = credentials.model, temperature = 0.7, maxTokens = 1000 }: AiCompletionRequest,
): Promise<AiCompletionResponse> {
  const missing = missingSetting(credentials)
  // Thrown outside the try, so an assistant that is switched off leaves no recorded error.
  if (missing) throw refusal(missing)
  recordDiagnostic('info', 'ai', `AI request started: model=${model}, messages=${messages.length}`)
  const start = performance.now()
  try {
    const answer = await askProvider(credentials, { model, messages, temperature, max_tokens: maxTokens })
    const choice = answer.choices?.[0]
    // This refusal lands in the catch below, which records it and throws it on as it is.
    if (!choice) throw refusal(assistantMessages.assistantNoAnswer)
    const { prompt_tokens, completion_tokens, total_tokens } = answer.usage ?? {}
    const latency = Math.round(performance.now() - start)
    recordDiagnostic('info', 'ai', `AI request successful: latency=${latency}ms, tokens=${total_tokens ?? 0}`)
    return {
      content: choice.message?.content ?? '',
      model: answer.model ?? model,
      finishReason: choice.finish_reason ?? null,
      usage: {
        promptTokens: prompt_tokens ?? 0,
        completionTokens: completion_tokens ?? 0,
        totalTokens: total_tokens ?? 0,
      },
    }
  } catch (failure) {
    recordError('ai', failure)
    // Other failures are judged by their text: "Error: 404 Not Found" passes the first three tests
    // and becomes assistantModelUnknown, with the model as its detail.
    throw failure instanceof AuthDomainError ? failure : refusalFor(String(failure), model)
  }
}

/** The first match counts. Statuses are whole numbers, because a port may be 40112. */
function refusalFor(failure: string, model: string): AuthDomainError {
  if (/\b40[13]\b/.test(failure)) return refusal(assistantMessages.assistantKeyRefused)
  if (/ECONNREFUSED|ENOTFOUND/.test(failure)) return refusal(assistantMessages.assistantUnreachable)
  if (/timeout|ETIMEDOUT/.test(failure)) return refusal(assistantMessages.assistantTimeout)
  // The word "model" is a loose sign, so it comes after the tests for key, connection and timeout.
  if (/model|\b404\b/.test(failure))
    return refusal(assistantMessages.assistantModelUnknown, { detail: model })
  return refusal(assistantMessages.assistantFailed)
}
