import { development } from '../../shared/config/configuration'

// the program reads it as it loads
window.desktopConfiguration = development(location.hash.slice(1)).pages
const { showComposer } = await import('./composer')
showComposer()
