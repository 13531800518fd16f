import { readFileSync } from 'node:fs'

/** What all processes of the browser hold in megabytes, files aside. Linux alone tells it. */
export async function weigh(session) {
  const { processInfo } = await session.send('SystemInfo.getProcessInfo')
  const parts = processInfo.flatMap(({ id }) => {
    const text = readFileSync(`/proc/${id}/smaps_rollup`, 'utf8')
    return [...text.matchAll(/^Pss_(?:Anon|Shmem): +(\d+)/gm)].map(([, kilobytes]) => Number(kilobytes) / 1024)
  })
  return parts.reduce((sum, size) => sum + size, 0)
}
