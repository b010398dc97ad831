// Old syntax on purpose: an outdated Node must get as far as the version message.
var major = Number(process.versions.node.split('.')[0])
if (major < 20) {
  console.error(
    'KOLVENPOS needs Node.js 20 or later, and this is ' +
      process.version +
      ': install a newer one from https://nodejs.org and try again.',
  )
  process.exit(1)
}
void import('./set-up.mjs').then(setUp => setUp.run(process.argv[2], process.argv.slice(3)))
