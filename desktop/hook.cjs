// node --require hook.cjs host.cjs: the host's own `require('electron')` is answered by the stand-in beside this file.
const Module = require('node:module')
const path = require('node:path')

const load = Module._load
Module._load = function (name, ...rest) {
  // it would photograph the real screen of this machine, which has nothing to do with the application
  if (name === 'node-screenshots') throw new Error('The stand-in has a screen of its own: ask desktopCapturer')
  if (!/^electron(\/(main|common))?$/.test(name)) return load.call(this, name, ...rest)
  return load.call(this, path.join(__dirname, 'index.cjs'), ...rest).electron
}
