// Loaded before every command, in words that the oldest Node.js can read.
var wanted = require('../package.json').engines.node.replace(/[^\d.]/g, '')

var parts = process.versions.node.split('.').map(Number)
var least = wanted.split('.').map(Number)
if (parts[0] < least[0] || (parts[0] === least[0] && parts[1] < least[1])) {
  console.error('\nThis needs Node.js ' + wanted + ' or newer; here runs ' + process.versions.node + '.')
  process.exit(1)
}
