/**
 * Two ways to a shared text: `localeConfig[locale].talkingTip` follows the interface language; what a screen takes from
 * `useIntl().formatMessage({ id })` or `<FormattedMessage id>` is Chinese in every language.
 */
import { en } from './en'
import { zh } from './zh'

export const localeConfig = { zh, en }

type Texts = typeof zh
type MessageId = { [K in keyof Texts]: Texts[K] extends string ? K : never }[keyof Texts]

declare global {
  namespace FormatjsIntl {
    interface Message {
      ids: MessageId
    }
  }
}

const isText = (entry: [string, unknown]): entry is [string, string] => typeof entry[1] === 'string'

/** For the message provider. */
export const messages: Record<string, string> = Object.fromEntries(Object.entries(zh).filter(isText))
