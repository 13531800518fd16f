export { installPlugin } from './pluginsApi'
export { installPlugins } from './installPlugins'
export {
  allPluginListAtom,
  pictureBookLoadingAtom,
  pluginCardEnterAtom,
  selectedPluginIds,
  showPluginWelcomeAtom,
} from './state'
