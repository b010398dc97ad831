/*
 * Waits in the page for a promise that never settles, with a two-second limit.
 */
import { test } from 'vitest'
import { startApplication } from './application.ts'
test('hang', async () => { await using a = await startApplication({folder:'/tmp/wh/zz'}); await a.page.evaluate('new Promise(()=>{})') }, 2000)
