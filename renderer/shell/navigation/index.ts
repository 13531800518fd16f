export { handleNavigate, handleNavigation, useAddressNavigation } from './useAddressNavigation'
