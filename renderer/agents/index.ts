export { getBotDetailInfo, getNeedGreet, getPersonalityDetail, getPersonalityNickname, getStoryDraw } from './agentsApi'
