export {
  clearParameter,
  getAiFriendShareKey,
  getBookRoles,
  getBotDetailInfo,
  getNeedGreet,
  getPersonalityDetail,
  getPersonalityNickname,
  getStoryDraw,
  getStoryRoles,
  requestSpecialPrompt,
  saveStoryRoles,
  setNickname,
} from './agentsApi'
export { judgeBrightness } from './judgeBrightness'
export { jumpMiravelBotCenter } from './specialAgents'
