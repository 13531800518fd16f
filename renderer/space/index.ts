export { usePersonalSpace } from './personalSpace'
