export { WorkbenchShell as WorkbenchDeskPage } from './WorkbenchShell'
