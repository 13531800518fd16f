/** Where the people of films appear. It is loaded with the first film. */
import { PEOPLE, portraitBlocks } from './portrait'
import { MediaServer } from '../media/MediaServer'
import { Presenter } from './Presenter'

/** By their numbers. */
export interface Look {
  person: number
  background: number
}

const presenters = new Map<string, Presenter>()
let opening: Promise<MediaServer> | undefined
const portraits = new Map<string, Uint8Array[][]>()

async function openServer(): Promise<MediaServer> {
  const server = new MediaServer()
  await server.listen()
  return server
}

function portraitOf({ person, background }: Look): Uint8Array[][] {
  const key = `${person}-${background}`
  const known = portraits.get(key) ?? portraitBlocks(background, PEOPLE[person] ?? PEOPLE[0]!)
  portraits.set(key, known)
  return known
}

/** Lets a person into a room of their own. Answers where that is. */
export async function enterRoom(roomId: string, look: Look, pitch: number): Promise<string> {
  const server = await (opening ??= openServer())
  const leave = () => presenters.delete(roomId)
  presenters.set(roomId, new Presenter(server.room(roomId), portraitOf(look), pitch, leave))
  return new URL(server.address).host
}

/** False: the person has left. */
export function speak(roomId: string, sentences: { length: number; look: Look }[]): boolean {
  const presenter = presenters.get(roomId)
  presenter?.speak(sentences.map(({ length, look }) => ({ length, portrait: portraitOf(look) })))
  return presenter !== undefined
}
