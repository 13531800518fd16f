/*
 * Keeps the list of uploads with a speed sample for each, and asks about the files that the
 * service is processing. Lists come from the host by push and by one request, and both pass
 * through `take`. The polling runs only while some file is processed, and hands its findings to
 * `showInUploadWindow` instead of writing them into the state here.
 */
import { useEffect, useEffectEvent, useState } from 'react'
import type { UploadFileRecord } from '../../../shared/files'
import { ask, onPush } from '../../shell/host'
import { progressOf, showInUploadWindow } from '../../uploads'
import { isProcessed, nextSample, type UploadSpeedSample } from './uploadRules'

const INTERVAL = 2000

interface Listed {
  files: UploadFileRecord[]
  samples: ReadonlyMap<string, UploadSpeedSample>
}

/**
 * The map is rebuilt from the current files, so the sample of a file that has left the list goes
 * with it.
 */
const take = ({ samples }: Listed, files: UploadFileRecord[], now: number): Listed => ({
  files,
  samples: new Map(files.map((file) => [file.fileUid, nextSample(samples.get(file.fileUid), file, now)])),
})

/** The newest uploads, with what the service makes of them. */
export function useUploads(): Listed {
  const [listed, setListed] = useState<Listed>({ files: [], samples: new Map() })
  useEffect(() => {
    // The updater form gives `take` the latest samples, although this effect runs once.
    const show = (files: UploadFileRecord[]): void => setListed((before) => take(before, files, Date.now()))
    const end = onPush('uploads:list-changed', show)
    ask('uploads:list').then(show, (error: unknown) => console.warn('Failed to initialize upload files:', error))
    return end
  }, [])

  // A boolean as the dependency keeps the timer going through list changes; it starts or stops
  // only when waiting begins or ends.
  const isWaiting = listed.files.some(isProcessed)
  const askForProgress = useEffectEvent(async () => {
    const waiting = listed.files.filter(isProcessed)
    const update = await progressOf(waiting)
    for (const file of waiting) showInUploadWindow(update(file))
  })
  useEffect(() => {
    if (!isWaiting) return
    const look = (): void =>
      // the next turn asks again
      void askForProgress().catch((error: unknown) => console.warn('Failed to get progress:', error))
    // Asks at once, so that the first answer doesn't wait for the interval.
    look()
    const timer = setInterval(look, INTERVAL)
    return () => clearInterval(timer)
  }, [isWaiting])
  return listed
}
