import type { BrowserWindow } from 'electron'
import type { BrowserManager } from '../tabs/BrowserManager'

/** Installs what lives in or beside a main window, before its first tab opens. What it answers runs at the end. */
export type Feature = (window: BrowserWindow, tabs: BrowserManager) => Array<() => void>
