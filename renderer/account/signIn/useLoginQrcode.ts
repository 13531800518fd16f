import { useEffect, useState } from 'react'
import { getAppSacnCode, getLoginQrcode } from './signInApi'
import { randomString } from '../../shell/utilities'
import { finishLogin } from './finishLogin'

const LIFE_MS = 60_000
const PAUSE_MS = 2_000

type QrCode = { state: 'loading' | 'expired' | 'failed' } | { state: 'shown'; image: string }

/** Names this page to the service for as long as its session lasts. */
function deviceKey(): string {
  const key = sessionStorage.getItem('__fd') || randomString(8)
  sessionStorage.setItem('__fd', key)
  return key
}

const pause = (ms: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, ms))

/** Asks until the phone app has confirmed the code, or the code has expired, or the page has left. */
async function awaitConfirmation(key: string, isOver: () => boolean): Promise<void> {
  while (!isOver()) {
    try {
      const session = await getAppSacnCode(key)
      if (!isOver()) finishLogin(session)
      return
    } catch {
      // refused as long as nobody has scanned the code
      await pause(PAUSE_MS)
    }
  }
}

export function useLoginQrcode() {
  const [code, setCode] = useState<QrCode>({ state: 'loading' })
  const [attempt, setAttempt] = useState(0)

  useEffect(() => {
    let isOver = false
    let expiry: ReturnType<typeof setTimeout> | undefined
    const show = async (): Promise<void> => {
      try {
        const answer = await getLoginQrcode(deviceKey())
        if (isOver) return
        if (!answer) return setCode({ state: 'failed' })
        setCode({ state: 'shown', image: answer.img })
        expiry = setTimeout(() => {
          isOver = true
          setCode({ state: 'expired' })
        }, LIFE_MS)
        await awaitConfirmation(answer.fd, () => isOver)
      } catch (error) {
        if (isOver) return
        console.error('No QR code to sign in with:', error)
        setCode({ state: 'failed' })
      }
    }
    void show()
    return () => {
      isOver = true
      clearTimeout(expiry)
    }
  }, [attempt])

  const refreshLoginQrcode = (): void => {
    setCode({ state: 'loading' })
    setAttempt(attempt + 1)
  }
  return { code, refreshLoginQrcode }
}
