import { endpoint } from './endpoint'

/** What is asked about a region of the screen, sent as a PNG. */
export const captures = {
  recognise: endpoint<{ body: { file: File }; answer: string }>('POST', 'zidezeze-laptop/image/ocr', 'multipart'),
  /** `image`: the address of the picture with its texts translated. */
  translate: endpoint<{
    query: { from: 'en'; to: 'cn' }
    body: { file: File }
    answer: { image: string; text: string }
  }>('POST', 'zidezeze-laptop/image/translation', 'multipart'),
  /** Answered in the older protocol. Key 20009: the text of the refusal is for the user. */
  explain: endpoint<{ body: { file: File } }>('POST', 'zidezeze-laptop/u/chat_message/ptow', 'multipart'),
}
