// node --require hook.cjs host.cjs: the host's own `require('electron')` is answered by the stand-in beside this file.
const Module = require('node:module')
const path = require('node:path')

const load = Module._load
Module._load = function (name, ...rest) {
  if (!/^electron(\/(main|common))?$/.test(name)) return load.call(this, name, ...rest)
  return load.call(this, path.join(__dirname, 'index.cjs'), ...rest).electron
}
