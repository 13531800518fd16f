export { refuseUnfilled } from './refuseUnfilled'
