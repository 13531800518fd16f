export { handleNavigate, handleNavigation } from './openAddress'
