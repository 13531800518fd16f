/** The voices that read answers aloud, and the user's choice among them. */
import picture from './voice.svg'

export interface Voice {
  id: number
  name: string
  /** The voice's id at the speech service. */
  vcn: string
  imgUrl: string
  isDialect: boolean
}

/** The first of each table is the default. */
export const vcnList: Voice[] = [
  { id: 1, name: '晓宁', vcn: 'zh-xiaoning', imgUrl: picture, isDialect: false },
  { id: 2, name: '粤语 · 嘉欣', vcn: 'zh-yue-jiaxin', imgUrl: picture, isDialect: true },
]
export const vcnCnJsonEn: Voice[] = [{ id: 1, name: 'Grace', vcn: 'en-grace', imgUrl: picture, isDialect: false }]

/** What the page keeps of the choice: a Chinese and an English voice. */
export interface ActiveVcn {
  cn: string
  cnName: string
  cnImg: string
  isDialect: boolean
  en: string
  enImg: string
  speed: number
  /** Read answers while they stream. */
  autoStreamTts: boolean
}

const [chinese, english] = [vcnList[0] as Voice, vcnCnJsonEn[0] as Voice]
export const defaultActiveVcn: ActiveVcn = {
  cn: chinese.vcn,
  cnName: chinese.name,
  cnImg: chinese.imgUrl,
  isDialect: chinese.isDialect,
  en: english.vcn,
  enImg: english.imgUrl,
  speed: 50,
  autoStreamTts: false,
}

/** Completes a stored or announced choice, whatever it holds. */
export function normalizeActiveVcn(stored: unknown): ActiveVcn {
  const given = (stored !== null && typeof stored === 'object' ? stored : {}) as Partial<ActiveVcn>
  const present = Object.fromEntries(
    Object.entries(given).filter(([, value]) => value !== undefined && value !== null && value !== ''),
  ) as Partial<ActiveVcn>
  const voice = vcnList.find(({ vcn }) => vcn === present.cn)
  const ofVoice = voice && { cnName: voice.name, cnImg: voice.imgUrl }
  return {
    ...defaultActiveVcn,
    ...ofVoice,
    ...present,
    isDialect: typeof present.isDialect === 'boolean' ? present.isDialect : (voice?.isDialect ?? false),
  }
}
