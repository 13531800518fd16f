/*
 * Keeps for each account an ordered list of skills and offers a market to add more from.
 * `listOfSkills` gives an account its first list and afterwards returns the kept array itself,
 * which the routes sort, splice and push to directly. The `uid` tells the service's skills from a
 * user's own, and the limit on own skills rests on it.
 */
import {
  type MarketSkillRecord,
  type SelectionSkillRecord,
  selectionSkills,
} from '../../shared/service/selectionSkills'
import type { Account } from '../account/accounts'
import type { Call } from '../http/Call'
import { Refusal } from '../http/refusal'
import { answers } from '../http/routes'
import { keptMap, nextNumber } from '../keeping/kept'

const SERVICE = 1
const MOST_OWN = 10
/**
 * Clear of the service's ids, which run from 3 to 23.
 */
const FIRST_OWN = 100

const ofService = (id: number, name: string, picture: string): SelectionSkillRecord => ({
  id,
  uid: SERVICE,
  name,
  icon: `selectwords-${picture}`,
})

/** In the order in which a new user has them. */
const FIRST = [
  ofService(3, '翻译', 'translate'),
  ofService(5, '收藏', 'collect'),
  ofService(7, '复制', 'copy'),
  ofService(9, '朗读', 'read'),
  ofService(11, '总结', 'summary'),
]
/**
 * Of the first five only the last two, 9 and 11, are offered here as well.
 */
const MARKET = [
  ...FIRST.slice(3),
  ofService(13, '待办', 'todo'),
  ofService(15, '缩写', 'abbreviation'),
  ofService(17, '扩写', 'expand'),
  ofService(19, '生成PPT', 'ppt'),
  ofService(21, '公众号', 'wechat'),
  ofService(23, '书摘', 'books'),
]

const lists = keptMap<Account, SelectionSkillRecord[]>('skills for selections')

function listOfSkills(call: Call): SelectionSkillRecord[] {
  const account = call.requireAccount()
  const own = {
    id: FIRST_OWN,
    uid: Number(account.id),
    name: '标题',
    icon: 'bookIcon',
    prompt: '总结{selection}， 生成一个简洁的文章标题',
  }
  // Spread into a new array, so that sorting or removing for one account leaves `FIRST` as it is.
  const list = lists.get(account) ?? [...FIRST, own]
  lists.set(account, list)
  return list
}

function remove(call: Call) {
  const list = listOfSkills(call)
  const index = list.findIndex(({ id }) => String(id) === call.text('id'))
  if (index < 0) throw new Refusal('没有找到这个技能')
  list.splice(index, 1)
}

export const selectionSkillRoutes = [
  answers(selectionSkills.mine, listOfSkills),
  answers(selectionSkills.edit, (call) => {
    const list = listOfSkills(call)
    const fields = { name: call.text('name'), prompt: call.text('prompt'), icon: call.text('icon') }
    if (!fields.name.trim()) throw new Refusal('请输入名称')
    // A known id is changed, and any other adds a skill.
    const known = list.find(({ id }) => String(id) === call.text('id'))
    if (known) return void Object.assign(known, fields)
    // Only adding is limited. The example from the start counts too, so nine more fit.
    if (list.filter(({ uid }) => uid !== SERVICE).length >= MOST_OWN) throw new Refusal('最多添加 10 个自定义技能')
    list.push({ id: nextNumber('skill'), uid: Number(call.requireAccount().id), ...fields })
  }),
  answers(selectionSkills.sort, (call) => {
    const order = call.all('sortList').map(Number)
    // An id missing from the order gets -1 and moves to the front: with the order 9, 3 the list 3,
    // 7, 9 becomes 7, 9, 3.
    listOfSkills(call).sort((a, b) => order.indexOf(a.id) - order.indexOf(b.id))
  }),
  answers(selectionSkills.remove, remove),
  answers(selectionSkills.market, (call): MarketSkillRecord[] => {
    const mine = listOfSkills(call)
    return MARKET.map((skill) => ({
      ...skill,
      creator: 'Ondrel',
      isAdd: mine.some(({ id }) => id === skill.id) ? 1 : 0,
    }))
  }),
  answers(selectionSkills.addFromMarket, (call) => {
    const skill = MARKET.find(({ id }) => String(id) === call.text('id'))
    if (!skill) throw new Refusal('没有找到这个技能')
    // Adding twice leaves one entry and is no error.
    if (!listOfSkills(call).some(({ id }) => id === skill.id)) listOfSkills(call).push(skill)
  }),
  answers(selectionSkills.removeFromMarket, remove),
]
