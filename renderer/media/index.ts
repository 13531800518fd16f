export { films } from './films'
export { MultiModeModal } from './MultiModeModal'
