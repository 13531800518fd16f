import type { OutsideScripts } from '../../../shared/service/outsideScripts'
import { configuration } from '../../shell/configuration'
import { loadScript } from '../../shell/utilities'

/** The vendor's maker of widgets; its script comes with the first captcha. */
export async function loadCaptcha(): Promise<NonNullable<OutsideScripts['initCaptcha']>> {
  await loadScript(configuration.scripts.captcha)
  const { initCaptcha }: OutsideScripts = window as Window & OutsideScripts
  if (!initCaptcha) throw new Error('The captcha script offers no captcha')
  return initCaptcha
}
