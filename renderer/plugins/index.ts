export { PluginButton, PluginManager } from './PluginManager'
export { refuseUnfilled } from './refuseUnfilled'
export { pluginHintAtom } from './state'
