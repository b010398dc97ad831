// Plain old syntax: this has to run on a Node that is too old for the rest, to say so.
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
