export { handleNavigation, useAddressNavigation } from './useAddressNavigation'
