/*
 * Lets the user pick a photo and announces it on the event bus; without one nothing is emitted.
 */
import { eventBus } from '../../../shell/eventBus'
import { chooseFiles } from '../../../uploads'

export async function chooseProblemPhoto(): Promise<void> {
  const [photo] = await chooseFiles({ accept: 'image/jpeg,image/jpg,image/png' })
  if (photo) eventBus.emit('drag-upload-image-for-math', photo)
}
