/*
 * Prepares the page, loads the screens that its address asks for and only then lets React draw the
 * app. The preparations come before the first drawing, and a page without a root element stops
 * here with an error.
 */
import { createRoot } from 'react-dom/client'
import { HashRouter } from 'react-router-dom'
import './shell/theme/tokens.css'
import './shell/theme/page.css'
import './account/sso'
import { loadScreens } from './routes'
import { App } from './shell/App'
import { keepChannelCookie } from './shell/channelCookie'
import { copyWords } from './shell/copies'
import { installCollector } from './shell/statistics'
import { markPlatform } from './shell/platform'
import { guardSecondPress } from './shell/secondPress'
import { startAppearance } from './shell/theme/appearance'
import { startWindowSurface } from './shell/theme/windowSurface'

installCollector()
markPlatform()
startWindowSurface()
startAppearance()
guardSecondPress()
window.addEventListener('copy', copyWords)
window.addEventListener('load', () => void keepChannelCookie())

const root = document.getElementById('root')
if (!root) throw new Error('The page has no root element')
const start = (): void =>
  createRoot(root).render(
    <HashRouter>
      <App />
    </HashRouter>,
  )
/**
 * `#/desk?a=1` gives `/desk`, without the query, and an empty hash gives `/`. The base is there
 * only because a URL can't be made from a bare path.
 */
const { pathname } = new URL(location.hash.slice(1), 'file:///')
// a screen that can't be fetched is told by the program itself
loadScreens(pathname).then(start, start)
