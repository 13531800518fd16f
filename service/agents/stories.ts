/*
 * Offers the roles for picture stories, keeps the chosen ones on the conversation and hands out
 * addresses for drawn pages. A drawing is remembered on the turn whose reqId equals the sid of the
 * request.
 */
import { stories, type StoryRole } from '../../shared/service/agents'
import { conversationNamed } from '../conversations/routes'
import { turnsOf } from '../conversations/store'
import { answers } from '../http/routes'

/**
 * The position counts: the first name has id 1 but picture 0.
 */
const ROLES =
  '小船 狐狸 灯塔 猫头鹰 邮差 蒲公英 雪人 刺猬 风筝 老钟 海龟 蜗牛 松鼠 月亮 稻草人 鲸鱼 铃铛 小熊 雨伞 燕子'.split(' ')

/** A page with this word can't be drawn. */
const UNDRAWABLE = '唱歌'

export const storyRoutes = [
  answers(stories.roles, (call) =>
    ROLES.map((name, index) => ({ id: index + 1, name, imageUrl: `${call.origin}/pictures/scene-role-${index}.svg` })),
  ),
  answers(stories.saveRoles, (call) => {
    // Only roles with the same childChatId are replaced; those of others stay. Saving an empty
    // list removes them.
    const conversation = conversationNamed(call, 'chatId')
    const childChatId = call.text('childChatId')
    const roles = (call.all('storyRoles') as StoryRole[]).map((role) => ({ ...role, childChatId }))
    const others = (conversation.storyRoles ?? []).filter((role) => role.childChatId !== childChatId)
    conversation.storyRoles = [...others, ...roles]
  }),
  answers(stories.rolesOfBook, (call) => conversationNamed(call, 'chatId').storyRoles ?? []),
  answers(stories.draw, (call) => {
    // A repeated drawing gets past the refused word, and the time in its address makes it differ
    // from the first one.
    const isRepeated = call.text('edit') === 'true'
    if (call.text('text').includes(UNDRAWABLE) && !isRepeated) return { url: '', error: '这一页没能画出来，请再试一次' }
    const sid = call.text('sid')
    const page = turnsOf(conversationNamed(call, 'chatId')).find(({ reqId }) => reqId === sid)
    const url = `${call.origin}/pictures/scene-${sid}-${isRepeated ? Date.now() : 'first'}.svg`
    if (page) page.drawing = url
    return { url }
  }),
]
