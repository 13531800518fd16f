import { useEffect, useRef } from 'react'
import type { SettingsTabApi } from '../../../shared/bridgeObjects'
import { ask } from '../host'
import { isTypedAddress, withScheme } from './typedAddress'

function tabs(): SettingsTabApi {
  if (!window.tabAPI) throw new Error('This page is in no tab')
  return window.tabAPI
}

const logFailure = (error: unknown): void => console.error('导航失败:', error)

/** Opens the address in a new tab, which becomes the active one. The host judges the address first. */
export async function handleNavigate(address: string): Promise<void> {
  try {
    await tabs().createTab(withScheme(address))
  } catch (error) {
    logFailure(error)
  }
}

/**
 * Opens a typed text if it is a web address; false: it is something else, and nothing happened.
 * @param from "desk" also shows the AI side panel
 */
export function handleNavigation(text: string, from: string): boolean {
  const address = text.trim()
  if (!isTypedAddress(address)) return false
  void handleNavigate(address)
  if (from === 'desk') ask('side-panel:show').catch(logFailure)
  return true
}

/** For pages that also move the tab they are in. */
export function useAddressNavigation() {
  const activeTab = useRef<number | undefined>(undefined)

  useEffect(() => {
    const readActiveTab = async (): Promise<void> => {
      try {
        activeTab.current = (await tabs().getTabs()).find(({ active }) => active)?.id
      } catch (error) {
        console.error('初始化浏览器失败:', error)
      }
    }
    void readActiveTab()
  }, [])

  const handleNavigateInPage = async (address: string): Promise<void> => {
    if (activeTab.current === undefined) return
    try {
      await tabs().navigate(activeTab.current, withScheme(address))
    } catch (error) {
      logFailure(error)
    }
  }
  return { handleNavigate, handleNavigation, handleNavigateInPage }
}
