import { getDefaultStore } from 'jotai'
import { PLUGIN_IDS } from '../markdown'
import { wishedPluginAtom } from './state'

/** The id of a plugin that an address names: "email", "strand". */
export const pluginNamed = (name: string): string | undefined =>
  new Map<string, string>(Object.entries(PLUGIN_IDS)).get(`${name.toUpperCase()}_PLUGINID`)

/** Chosen as soon as the chat is there. */
export const wishPlugin = (pluginId: string): void => getDefaultStore().set(wishedPluginAtom, pluginId)
