export {
  clearParameter,
  getBotDetailInfo,
  getNeedGreet,
  getPersonalityDetail,
  getPersonalityNickname,
  getStoryDraw,
} from './agentsApi'
