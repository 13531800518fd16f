import { product, type UpdateInfo, type UserFeedback } from '../../../shared/service/account'
import { isHarmonyOS } from '../platform'
import { call } from './call'

/** The notice about a newer version. On OpenHarmony the system's application market brings updates. */
export async function checkUpdateInfo(): Promise<UpdateInfo | undefined> {
  if (isHarmonyOS()) return { upgradeRequired: false, updateManagedBySystem: true }
  return call(product.updateNotice)
}

export const headerFeedBackUpload = (body: UserFeedback) => call(product.feedback, { body })

export const headerFeedBackNoLogin = (body: UserFeedback) => call(product.feedbackWithoutAccount, { body })
