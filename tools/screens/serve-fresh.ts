import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { stripVTControlCharacters } from 'node:util'
import type { PageFile } from '#host/desktop-host.ts'
import { readPageFile } from '#main/runtime/window/page-files.ts'

/** A page that is up to date comes sooner, and needs no notice. */
const NOTICE_AFTER_MS = 150

/** Serves the window of `npm start`: whenever it loads its page, `build` brings the screens up to date first. */
export function serveFresh(dist: string, build: () => Promise<void>) {
  let underWay: Promise<PageFile | undefined> | undefined

  async function freshPage(): Promise<PageFile | undefined> {
    try {
      await build()
    } catch (failure) {
      return failurePage(failure)
    }
    return await readPageFile(join(dist, 'screens'), '/')
  }

  async function page(): Promise<PageFile | undefined> {
    const isNoticeShown = underWay !== undefined
    underWay ??= freshPage()
    const shown = await Promise.race([underWay, ...(isNoticeShown ? [] : [delay(NOTICE_AFTER_MS, NOTICE)])])
    if (shown !== NOTICE) underWay = undefined
    return shown
  }

  return async (path: string): Promise<PageFile | undefined> => {
    if (path === '/') return await page()
    const file = await readPageFile(join(dist, 'screens'), path)
    return file && path.endsWith('.js')
      ? withSourceMap(file, join(dist, 'screens-maps', `${path}.map`))
      : file
  }
}

/** Within the script: the browser's tools fetch a map from the network, where our pages don't exist. */
function withSourceMap(script: PageFile, map: string): PageFile {
  if (!existsSync(map)) return script
  const link = `\n//# sourceMappingURL=data:application/json;base64,${readFileSync(map, 'base64')}`
  return { ...script, body: Buffer.concat([script.body, Buffer.from(link)]) }
}

const html = (content: string): PageFile => ({
  type: 'text/html; charset=utf-8',
  body: Buffer.from(`<!doctype html>
<html lang="en">
<title>KOLVENPOS</title>
<style>body { margin: 48px; font: 16px/1.6 system-ui } pre { white-space: pre-wrap }</style>
${content}`),
})

/** Asks for the page again at once, and stands there until the answer comes. */
const NOTICE = html('<meta http-equiv="refresh" content="0"><p>Building the screens …</p>')

function failurePage(failure: unknown): PageFile {
  const text = stripVTControlCharacters(failure instanceof Error ? failure.message : String(failure))
  console.error(text)
  const escaped = text.replaceAll('&', '&amp;').replaceAll('<', '&lt;')
  return html(`<h1>The screens can't be built</h1><pre>${escaped}</pre><p>Mend this, then press F5.</p>`)
}
