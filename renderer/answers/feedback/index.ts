export { FeedbackWindow } from './FeedbackWindow'
export { handleFeedbackClick } from './state'
