/*
 * Renders App into the root element, which must already exist.
 */
import { createRoot } from 'react-dom/client'
import { App } from './shell/App'

createRoot(document.getElementById('root')!).render(<App />)
