/** Skills and connectors of a message: as links in its text, and as the list that goes to the service. */
import { asFields } from '../values'
import type { SkillSelection } from './types'

/**
 * What one link says. Only the key, title, `selectionType` and icon survive in a selection; the
 * number in `type` and the `id` exist in the link alone.
 */
interface LinkedSkill {
  title: string
  key: string
  /** 0 as the composer writes it, 2 when made from a selection. */
  type: number
  id: string
  selectionType?: string
  icon?: string
}

/**
 * A piece of a text, in reading order. Text pieces are never empty, and putting them together
 * gives the text without its links.
 */
export type SkillSegment = { type: 'text'; text: string } | { type: 'skill'; skill: LinkedSkill }

/**
 * Keeps the first entry of each trimmed name, in the given order, and silently drops entries
 * without a name. A check that is to report such entries therefore needs the raw list, as
 * `validateSkillSelections` takes it.
 */
export function normalizeSkillSelections(value: unknown): SkillSelection[] {
  const kept = new Map<string, SkillSelection>()
  for (const item of Array.isArray(value) ? value : []) {
    const { name: givenName, displayname, type, icon } = asFields(item) ?? {}
    const name = typeof givenName === 'string' ? givenName.trim() : ''
    if (!name || kept.has(name)) continue
    const shown = typeof displayname === 'string' ? displayname.trim() : ''
    kept.set(name, {
      name,
      ...(shown && { displayname: shown }),
      ...(typeof type === 'string' && { type }),
      ...(typeof icon === 'string' && { icon }),
    })
  }
  return [...kept.values()]
}

/**
 * Counts entries as given, repeated names included, whereas the next limit counts different names.
 */
const MOST_ITEMS = 64
const MOST_NAMES = 16
/**
 * In bytes of UTF-8 after trimming, not in characters.
 */
const LONGEST_NAME = 256

/** What stands in the way of a send, or an empty text. */
export function validateSkillSelections({ text, skills }: { text: string; skills: readonly unknown[] }): string {
  const items = skills.map((skill) => asFields(skill) ?? {})
  const names = items.map(({ name }) => (typeof name === 'string' ? name.trim() : ''))
  // An empty type passes like a missing one, and blanks around it do not matter.
  const isType = (type: unknown): boolean =>
    type === undefined || type === null || (typeof type === 'string' && ['', 'skill', 'mcp'].includes(type.trim()))
  const bytes = (name: unknown): number => (typeof name === 'string' ? new TextEncoder().encode(name.trim()).length : 0)

  // The first check that fails decides the message. 65 entries of one name are refused for their
  // number, although they name a single skill.
  if (!text.trim()) return '请补充问题正文'
  if (items.length > MOST_ITEMS) return '每轮最多传入 64 项技能或连接器'
  if (names.includes('')) return '技能或连接器名称不能为空'
  if (new Set(names).size > MOST_NAMES) return '每轮最多选择 16 个技能或连接器'
  if (!items.every(({ type }) => isType(type))) return '技能或连接器类型无效'
  if (items.some(({ displayname }) => bytes(displayname) > LONGEST_NAME)) return '技能展示名称不能超过 256 字节'
  return ''
}

/**
 * `encodeURIComponent` leaves these marks alone, but a closing parenthesis would end the link too
 * early. "(" has code 40, hexadecimal 28, and becomes "%28".
 */
const encode = (text: string): string =>
  encodeURIComponent(text).replaceAll(/[!'()*]/g, (mark) => `%${mark.charCodeAt(0).toString(16)}`)

export function buildSkillLink({ title, key, type, id, selectionType, icon }: LinkedSkill): string {
  // The plain form carries no `v`, which tells `readLink` to take the parts as they stand.
  if (selectionType === undefined && icon === undefined) return `[${title}](skill://${key}?type=${type}&id=${id})`
  const extras = [
    ...(selectionType === undefined ? [] : [`&selectionType=${encode(selectionType)}`]),
    ...(icon === undefined ? [] : [`&icon=${encode(icon)}`]),
  ]
  return `[${encode(title)}](skill://${encode(key)}?type=${type}&id=${encode(id)}&v=2${extras.join('')})`
}

/**
 * The groups are title, key, type, id and whatever follows the id, such as
 * "v=2&selectionType=skill". `matchAll` throws without the `g` flag.
 */
const SKILL_LINK_PATTERN = /\[([^\]]+)\]\(skill:\/\/([^?\s)]+)\?type=(\d+)&id=([^&\s)]+)(?:&([^\s)]*))?\)/g

function readLink([, title = '', key = '', type, id = '', rest]: RegExpExecArray): LinkedSkill | undefined {
  // These values are already decoded by `URLSearchParams`, so `selectionType` and `icon` must not
  // go through `read` as well.
  const extras = new URLSearchParams(rest)
  const isEncoded = extras.get('v') === '2'
  try {
    // Decoding a plain link would break titles with a percent sign: "100%" makes
    // `decodeURIComponent` throw.
    const read = isEncoded ? decodeURIComponent : (text: string) => text
    const [selectionType, icon] = [extras.get('selectionType'), extras.get('icon')]
    return {
      title: read(title),
      key: read(key),
      type: Number(type),
      id: read(id),
      ...(selectionType !== null && { selectionType }),
      ...(icon !== null && { icon }),
    }
  } catch {
    return undefined // a broken link stays text
  }
}

/**
 * Cuts the text at each readable link. `end` marks how far the text is used up.
 */
export function parseSkillLinks(text: string): SkillSegment[] {
  const segments: SkillSegment[] = []
  let end = 0
  const takeText = (until: number): void => {
    if (until > end) segments.push({ type: 'text', text: text.slice(end, until) })
  }
  for (const link of text.matchAll(SKILL_LINK_PATTERN)) {
    const skill = readLink(link)
    // `end` stays where it is, so the broken link becomes part of the next text piece.
    if (!skill) continue
    takeText(link.index)
    segments.push({ type: 'skill', skill })
    end = link.index + link[0].length
  }
  takeText(text.length)
  return segments
}

/**
 * The link's `selectionType` becomes the selection's `type`; an empty one is left out.
 */
export const segmentsToSkillSelections = (segments: readonly SkillSegment[]): SkillSelection[] =>
  segments.flatMap((segment) => {
    if (segment.type === 'text') return []
    const { key, title, selectionType, icon } = segment.skill
    const type = selectionType ? { type: selectionType } : {}
    return [{ name: key, displayname: title, ...type, ...(icon !== undefined && { icon }) }]
  })

/** The plain text of a message and its skills; skills given beside the text win over those in it. */
export function splitTextAndSkills(text: string, skills?: unknown): { text: string; skills: SkillSelection[] } {
  const segments = parseSkillLinks(text)
  return {
    text: segments.map((segment) => (segment.type === 'text' ? segment.text : '')).join(''),
    skills: normalizeSkillSelections(skills ?? segmentsToSkillSelections(segments)),
  }
}

/** A message as it is copied: its skills as links, then its text. */
export function skillsToMessageText(text: string, skills?: unknown): string {
  // Links within the text are taken out here, so none is written a second time by the line that
  // joins links and text.
  const parts = splitTextAndSkills(text, skills)
  const links = parts.skills.map(({ name, displayname, type, icon }) =>
    buildSkillLink({
      title: displayname || name,
      key: name,
      type: 2,
      id: name,
      ...((type === 'skill' || type === 'mcp') && { selectionType: type }),
      ...(icon !== undefined && { icon }),
    }),
  )
  return links.join('') + parts.text
}
