import { Base64 } from 'js-base64'
import { getVmsScene, getVmsThumbnail } from '../answersApi'
import { transformMultiModal } from '../answerBlocks'
import { asFields, firstText } from '../values'

/** The picture of a film in which a virtual presenter speaks; empty when the service gives none. */
export async function getMultiVideoThumbnail(message: string, sid: string, chatId: string): Promise<string> {
  try {
    const { args } = asFields(transformMultiModal(message)?.data) ?? {}
    const { content, Vision } = asFields(asFields(args)?.parameters) ?? {}
    const text = firstText(content)
    const scene = await getVmsScene(Base64.encode(text))
    const parameter = { ava: { desc: JSON.stringify(Vision) }, bgi: { desc: text }, scene: scene ?? '' }
    return (await getVmsThumbnail({ parameter, sid, chatId })) ?? ''
  } catch (error) {
    console.warn('A film got no cover', error)
    return ''
  }
}
