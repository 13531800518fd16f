export { AskWindow } from './AskWindow'
