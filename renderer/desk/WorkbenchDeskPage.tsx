export { WorkbenchShell as default } from './WorkbenchShell'
