/** For a script tag: the namespace becomes the page's global `TELVO`. */
export { TELVO as default } from './index'
