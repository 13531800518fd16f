import { firstSection, loadSection } from './sections'
import { Settings } from './Settings'

/** Answers once the section of the page's address is there, too: the window opens with it. */
export async function loadSettings(): Promise<{ Settings: typeof Settings }> {
  await loadSection(firstSection())
  return { Settings }
}
