import { useState } from 'react'
import { useRequest } from '#renderer/ui/use-request.ts'

/** A list of documents that can be returned: searched on opening if `isWanted`, and then only on demand. */
export function useReturnable<Row>(find: (query: { search: string }) => Promise<Row[]>, isWanted: boolean) {
  const [text, setText] = useState('')
  const [asked, setAsked] = useState(isWanted ? '' : undefined)
  const request = useRequest(async () => (asked === undefined ? [] : find({ search: asked })), [asked])
  function search() {
    if (text === asked) void request.reload()
    else setAsked(text)
  }
  return { text, setText, search, request }
}

export type Returnable<Row> = ReturnType<typeof useReturnable<Row>>
