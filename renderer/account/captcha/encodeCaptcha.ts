import { encode } from 'js-base64'
import type { EncodedCaptchaResult } from '../../../shared/service/account'
import type { CaptchaResult } from '../../../shared/service/outsideScripts'

/** The form in which requests carry a solved captcha. */
export function encodeCaptcha(result: CaptchaResult): EncodedCaptchaResult {
  return { ...result, geetest_seccode: encode(result.geetest_seccode ?? '') }
}
