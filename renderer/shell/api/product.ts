import { product, type UpdateInfo, type UserFeedback } from '../../../shared/service/account'
import { isMissing } from '../platform'
import { call } from './call'

/** The notice about a newer version. Where there is no updater, newer versions come another way. */
export async function checkUpdateInfo(): Promise<UpdateInfo | undefined> {
  if (isMissing('updates')) return { upgradeRequired: false, updateManagedBySystem: true }
  return call(product.updateNotice)
}

export const headerFeedBackUpload = (body: UserFeedback) => call(product.feedback, { body })

export const headerFeedBackNoLogin = (body: UserFeedback) => call(product.feedbackWithoutAccount, { body })
