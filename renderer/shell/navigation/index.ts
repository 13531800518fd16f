export { handleNavigate, handleNavigation, useAddressNavigation } from './openAddress'
