/** Tells files that the service has already. A screenshot that is pasted once more is another file with the same bytes. */
export class SentFiles {
  private readonly sent = new Map<string, { digest: Promise<string>; address: string }>()

  add(file: File, address: string): void {
    this.sent.set(keyOf(file), { digest: digestOf(file), address })
  }

  /** At once undefined when none is like it: then nothing holds up its upload. */
  find(file: File): Promise<string | undefined> | undefined {
    const like = this.sent.get(keyOf(file))
    return (
      like &&
      Promise.all([like.digest, digestOf(file)]).then(([one, other]) => (one === other ? like.address : undefined))
    )
  }
}

const keyOf = ({ name, type, size }: File): string => [name, type, size].join('/')

async function digestOf(file: File): Promise<string> {
  try {
    return new Uint8Array(await crypto.subtle.digest('SHA-256', await file.arrayBuffer())).join()
  } catch {
    return crypto.randomUUID() // it lies on a disk that has gone, and is like no other
  }
}
