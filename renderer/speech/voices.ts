/** The voices that read answers aloud, and the user's choice among them. */
import picture from './voice.svg'

export interface Voice {
  id: number
  name: string
  /** How it sounds. */
  des: string
  /** The voice's id at the speech service. */
  vcn: string
  imgUrl: string
  isDialect: boolean
}

const voice = (id: number, name: string, des: string, vcn: string, isDialect = false): Voice => ({
  id,
  name,
  des,
  vcn,
  imgUrl: picture,
  isDialect,
})

/** The first of each table is the default. */
export const vcnList: Voice[] = [
  voice(1, '晓宁', '温和女声', 'zh-xiaoning'),
  voice(3, '远航', '沉稳男声', 'zh-yuanhang'),
  voice(2, '粤语 · 嘉欣', '亲切女声', 'zh-yue-jiaxin', true),
  voice(4, '四川话 · 小川', '爽朗男声', 'zh-sichuan-xiaochuan', true),
]
export const vcnCnJsonEn: Voice[] = [
  voice(1, 'Grace', '美式女声', 'en-grace'),
  voice(2, 'Oliver', '英式男声', 'en-oliver'),
]
/** Languages that have one voice each. */
export const vcnOther = [
  { ...voice(1, 'Haruka', '日语女声', 'ja-haruka'), mode: 5, type: 'Japan' },
  { ...voice(2, 'Jisoo', '韩语女声', 'ko-jisoo'), mode: 5, type: 'Korea' },
  { ...voice(3, 'Daria', '俄语女声', 'ru-daria'), mode: 5, type: 'Russia' },
] as const

/** What the page keeps of the choice: a Chinese and an English voice. */
export interface ActiveVcn {
  cn: string
  cnName: string
  cnImg: string
  /** A resource of the speech service that the Chinese voice needs. */
  cnResId: string
  isDialect: boolean
  en: string
  enImg: string
  /** From 0 to 100; 50 is the usual one. */
  speed: number
  /** Read answers while they stream. */
  autoStreamTts: boolean
}

const [chinese, english] = [vcnList[0] as Voice, vcnCnJsonEn[0] as Voice]
export const defaultActiveVcn: ActiveVcn = {
  cn: chinese.vcn,
  cnName: chinese.name,
  cnImg: chinese.imgUrl,
  cnResId: '',
  isDialect: chinese.isDialect,
  en: english.vcn,
  enImg: english.imgUrl,
  speed: 50,
  autoStreamTts: false,
}

/** Completes a stored or announced choice, whatever it holds. */
export function normalizeActiveVcn(stored: unknown): ActiveVcn {
  const given = stored !== null && typeof stored === 'object' ? stored : {}
  const present: Partial<ActiveVcn> = Object.fromEntries(
    Object.entries(given).filter(
      ([name, value]) => value !== '' && typeof value === typeof defaultActiveVcn[name as keyof ActiveVcn],
    ),
  )
  const known = vcnList.find(({ vcn }) => vcn === present.cn)
  const ofVoice = known && { cnName: known.name, cnImg: known.imgUrl }
  return {
    ...defaultActiveVcn,
    ...ofVoice,
    ...present,
    isDialect: present.isDialect ?? known?.isDialect ?? false,
  }
}
