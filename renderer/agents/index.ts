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
export { jumpMiravelBotCenter } from './specialAgents'
