import { FILM_FROM_TEXT } from '../../../shared/service/films'
import type { EncodedCaptchaResult } from '../../../shared/service/account'
import { Answer, captchaHeaders, getDeviceToken, type LegacyAnswer, transformMultiModal } from '../../conversation'

/** Sent as it stands, the mark for the text included. */
const GREETING_VIDEO_PROMPT =
  '用一个短发鹅蛋脸，穿民国服饰的女生形象搭配甜美的声音生成一个虚拟人视频来朗读这段节日祝福，祝福内容是{{}}。'

type SolveCaptcha = () => Promise<EncodedCaptchaResult | undefined>

/** Asks the service to make a film of a text. Closing it ends the request. */
export class FilmFromText {
  private answer: Answer | undefined
  private isClosed = false

  constructor(private readonly solveCaptcha: SolveCaptcha) {}

  close(): void {
    this.isClosed = true
    this.answer?.dispose()
  }

  /** Answers the block that describes the film; nothing when the user gave up. Rejects when none could be made. */
  async make(text: string, captcha?: EncodedCaptchaResult): Promise<string | undefined> {
    const GtToken = await getDeviceToken()
    if (this.isClosed) return undefined
    const form = new FormData()
    for (const [name, value] of Object.entries({ text, need: '0', GtToken, prompt: GREETING_VIDEO_PROMPT }))
      form.set(name, value)
    const answer = await this.read(form, {
      ...captchaHeaders,
      ...(captcha && {
        Challenge: captcha.geetest_challenge,
        Validate: captcha.geetest_validate,
        Seccode: captcha.geetest_seccode,
      }),
    })
    if (answer.refusal.startsWith('[geeError]')) {
      const solved = await this.solveCaptcha()
      return solved && !this.isClosed ? this.make(text, solved) : undefined
    }
    const film = filmIn(answer)
    if (!film) throw new Error('No film came of the text')
    return `\`\`\`${film.type}\n${JSON.stringify(film.data)}\n\`\`\``
  }

  private read(form: FormData, headers: Record<string, string>): Promise<LegacyAnswer> {
    return new Promise((resolve) => {
      const request = { endpoint: FILM_FROM_TEXT, form, headers, isResumable: false }
      this.answer = new Answer(request, {
        isCurrent: () => !this.isClosed,
        history: [],
        onPhase: () => {},
        onRecover: () => {},
        onState: () => {},
        onLegacy: (answer) => {
          if (answer.end) resolve(answer)
        },
      })
      this.answer.start()
    })
  }
}

/** Words may come before its block, which then stands in the text. */
const filmIn = ({ media, text }: LegacyAnswer) =>
  media ?? transformMultiModal(/```multi[^]*?\n```/.exec(text)?.[0] ?? '')
