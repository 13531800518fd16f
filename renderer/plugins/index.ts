export { installPlugin } from './pluginsApi'
export { refuseUnfilled } from './refuseUnfilled'
export { installPlugins } from './installPlugins'
export {
  enabledPluginIds,
  pictureBookLoadingAtom,
  pluginCardEnterAtom,
  selectedPluginIds,
  showPluginWelcomeAtom,
  usesPluginAtom,
} from './state'
