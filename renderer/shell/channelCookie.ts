import { ask, hasHost } from './host'

/** Tells the service by which installer channel this installation came; most have none. */
export async function keepChannelCookie(): Promise<void> {
  if (!hasHost()) return
  try {
    const channel = await ask('client:channel')
    if (channel) document.cookie = `channel=${encodeURIComponent(channel)};path=/`
  } catch (error) {
    console.warn('The installer channel is not known', error)
  }
}
