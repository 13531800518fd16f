export { TitleBarPage } from './TitleBarPage'
