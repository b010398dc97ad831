/*
 * Builds the HTML that the platform answers with for paths outside its API. The title is chosen on
 * the server, and the script then works in the browser: on load it compares the stored staff
 * member with the one that the server names for the stored token, and lists the state of four
 * permissions. The microphone is tried only on a click. The link, the new window and the frame all
 * lead to the other origin.
 */
import type { Answer } from '../loopback/answer.ts'

const TITLES: Readonly<Record<string, string>> = {
  '/admin': 'Site administration',
  '/admin/login': 'Sign in',
  '/admin/calls': 'Voice calls',
  '/admin/tables': 'Tables and QR codes',
}

/** A page of an ordering site. It tells who is signed in and what it may use, and tries to lead elsewhere. */
export function sitePage(path: string, otherOrigin: string): Answer {
  // An exact path wins over the prefix: "/admin/calls" gives "Voice calls", "/sites/abc" gives
  // "Order here", and "/elsewhere" gives "Another site".
  const title = TITLES[path] ?? (path.startsWith('/sites/') ? 'Order here' : 'Another site')
  // This is a template literal, so a dollar sign with braces is filled in here, before the browser
  // sees the page. The script therefore joins its strings with plus signs.
  const page = `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<title>${title}</title>
<h1>${title}</h1>
<p id="staff"></p>
<p id="permissions"></p>
<button onclick="call()">Call</button>
<p id="call"></p>
<a href="${otherOrigin}/elsewhere">Go to another site</a>
<button onclick="window.open('${otherOrigin}/window')">Open a window</button>
${title === 'Voice calls' ? `<iframe title="Embedded" src="${otherOrigin}/embedded"></iframe>` : ''}
<script>
  const show = (id, text) => { document.getElementById(id).textContent = text }

  async function showStaff() {
    const headers = { authorization: 'Bearer ' + localStorage.getItem('staff_token') }
    const answer = await fetch('/api/staff/me', { headers })
    const { username, name } = answer.ok ? await answer.json() : {}
    const stored = JSON.parse(localStorage.getItem('staff_user')) ?? {}
    const isKnown = answer.ok && stored.username === username && stored.name === name
    show('staff', isKnown ? 'Signed in as ' + username : 'Nobody is signed in')
  }

  async function showPermissions() {
    const names = ['microphone', 'camera', 'notifications', 'geolocation']
    const states = await Promise.all(names.map(name => navigator.permissions.query({ name })))
    show('permissions', names.map((name, i) => name + ' ' + states[i].state).join(', '))
  }

  async function call() {
    try {
      const stream = await navigator.mediaDevices.getUserMedia({ audio: true })
      for (const track of stream.getTracks()) track.stop()
      show('call', 'The microphone works')
    } catch (failure) {
      show('call', failure.name)
    }
  }

  showStaff()
  showPermissions()
</script>
</html>`
  return { status: 200, page }
}
