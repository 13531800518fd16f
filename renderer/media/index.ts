export { createBook } from './books/createBook'
export { FilmActions } from './FilmActions'
export { films } from './films'
export { MultiModeModal } from './MultiModeModal'
