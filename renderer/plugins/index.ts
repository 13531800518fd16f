export { installPlugin } from './pluginsApi'
export { installPlugins } from './installPlugins'
export {
  enabledPluginIds,
  pictureBookLoadingAtom,
  pluginCardEnterAtom,
  selectedPluginIds,
  showPluginWelcomeAtom,
  usesPluginAtom,
} from './state'
