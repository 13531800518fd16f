/*
 * Reads and changes the profile of the signed-in account, and offers the avatars and areas to
 * choose from. An update copies text fields into the stored profile first and settles the picture
 * after that, because a picture may come as an uploaded file or as an address.
 */
import { type Area, profile } from '../../shared/service/account'
import { Refusal } from '../http/refusal'
import { answers } from '../http/routes'
import { avatarAddresses, avatarOf } from './pictures'

const area = (value: string, label: string, enLabel: string, children?: Area[]): Area => ({
  value,
  label,
  enLabel,
  ...(children && { children }),
})

const AREAS = [
  area('110000', '北京市', 'Beijing', [area('110105', '朝阳区', 'Chaoyang'), area('110108', '海淀区', 'Haidian')]),
  area('310000', '上海市', 'Shanghai', [area('310104', '徐汇区', 'Xuhui'), area('310115', '浦东新区', 'Pudong')]),
  area('340000', '安徽省', 'Anhui', [area('340100', '合肥市', 'Hefei'), area('341000', '黄山市', 'Huangshan')]),
  area('440000', '广东省', 'Guangdong', [area('440100', '广州市', 'Guangzhou'), area('440300', '深圳市', 'Shenzhen')]),
]

/**
 * Fields sent along with an update that must not be copied as plain text: the picture is handled
 * separately, and the account name is not changed here.
 */
const TRAVELS_BESIDE = new Set(['avatar', 'avatarUrl', 'account'])

export const profileRoutes = [
  answers(profile.read, (call) => ({ ...call.requireAccount().profile, avatar: avatarOf(call) })),
  answers(profile.avatars, (call) => avatarAddresses(call.origin)),
  answers(profile.areas, () => AREAS),
  answers(profile.update, async (call) => {
    const account = call.requireAccount()
    // Each update has to carry a nickname, even one that changes something else.
    if (!call.text('nickname').trim()) throw new Refusal('请输入昵称')
    for (const name of Object.keys(call.fields)) if (!TRAVELS_BESIDE.has(name)) account.profile[name] = call.text(name)
    const picture = call.fields.avatar?.at(-1)
    // An uploaded file wins over `avatarUrl`; with neither, the earlier picture stays.
    if (picture instanceof File) account.profile.avatar = await asInlinePicture(picture)
    else if (call.text('avatarUrl')) account.profile.avatar = call.text('avatarUrl')
    return { account: account.name, avatar: avatarOf(call), nickname: account.profile.nickname ?? '' }
  }),
]

async function asInlinePicture(file: File): Promise<string> {
  if (!/^image\/[\w.+-]+$/.test(file.type)) throw new Refusal('请选择图片文件')
  // The picture lives inside the profile as a data address, so no file is stored or served for it.
  return `data:${file.type};base64,${Buffer.from(await file.arrayBuffer()).toString('base64')}`
}
