export {
  allPluginListAtom,
  pictureBookLoadingAtom,
  pluginCardEnterAtom,
  selectedPluginIds,
  showPluginWelcomeAtom,
} from './state'
