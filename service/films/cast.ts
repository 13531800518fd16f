import { createHash } from 'node:crypto'
import type { VmsConfigList } from '../../shared/service/films'
import { PEOPLE, STAGE_COUNT } from './portrait'

/** Ids of the people begin here. */
const FIRST_ID = 1001

const VOICES = [
  { vcn: 'soft', name: '轻柔', pitch: 230 },
  { vcn: 'clear', name: '清亮', pitch: 290 },
  { vcn: 'calm', name: '沉稳', pitch: 140 },
  { vcn: 'warm', name: '温暖', pitch: 180 },
]

const MUSIC = [
  { name: '清晨', pitch: 330 },
  { name: '河边', pitch: 262 },
  { name: '节日', pitch: 392 },
]

const soundAt = (origin: string, pitch: number) => `${origin}/films/sample.wav?pitch=${pitch}`
const portraitAt = (origin: string, person: number) => `${origin}/pictures/person-${person}.svg`
export const stageAt = (origin: string, background: number) => `${origin}/pictures/stage-${background}.svg`

export const castAt = (origin: string): VmsConfigList => ({
  ava: PEOPLE.map(({ name }, index) => ({ name, oldId: FIRST_ID + index, picUrl: portraitAt(origin, index) })),
  speaker: VOICES.map(({ vcn, name, pitch }, index) => ({
    vcn,
    name,
    picUrl: portraitAt(origin, index),
    audioUrl: soundAt(origin, pitch),
  })),
  bgm: MUSIC.map(({ name, pitch }) => ({ name, audioUrl: soundAt(origin, pitch) })),
})

/** A wish may be an id, or a description as JSON. */
function wishOf(text: string): Record<string, unknown> {
  try {
    const value: unknown = JSON.parse(text)
    return value && typeof value === 'object' ? (value as Record<string, unknown>) : {}
  } catch {
    return {}
  }
}

/** The number of a person, by id or description. */
export function findPerson(ava: string): number {
  const place = Number(ava) - FIRST_ID
  const named = PEOPLE.findIndex(({ name }) => name === wishOf(ava).name)
  return PEOPLE[place] ? place : Math.max(named, 0)
}

export const idOfPerson = (person: number) => String(FIRST_ID + person)

export function findVoice(vcn: string) {
  const id = wishOf(vcn).vcn ?? vcn
  return VOICES.find((voice) => voice.vcn === id) ?? VOICES[0]!
}

/** The number of a background, by its address or for a text. */
export function findStage(wish: string): number {
  const named = /stage-(\d+)/.exec(wish)?.[1]
  return named === undefined ? (createHash('sha256').update(wish).digest()[0] ?? 0) % STAGE_COUNT : Number(named)
}

/** The picture of a film. @param ava its person, by id or description @param text what is said */
export const coverOf = (origin: string, ava: string, text: string) =>
  `${origin}/films/cover.svg?person=${findPerson(ava)}&stage=${findStage(text)}`

/** The same by the block that describes it in an answer. */
export function coverOfBlock(origin: string, block: string): string {
  const { args } = wishOf(block.replace(/^```.*|```$/gm, '')) as { args?: { parameters?: Record<string, unknown> } }
  const { Vision, content } = args?.parameters ?? {}
  return coverOf(origin, JSON.stringify(Vision ?? {}), String(content))
}
