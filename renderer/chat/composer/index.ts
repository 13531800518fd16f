export { AskWindow } from './AskWindow'
export type { AskWindowProps, SendQuestion } from './props'
