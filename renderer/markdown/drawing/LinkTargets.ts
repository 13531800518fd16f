import type { Env } from 'markdown-it'

export type LinkTargets = NonNullable<Env['references']>

/** Remembers which targets a block asked for: it must be drawn again when one of them comes or changes. */
export class AskedTargets {
  private readonly asked = new Map<string, string>()
  readonly references: LinkTargets

  constructor(private known: LinkTargets) {
    this.references = new Proxy(known, {
      get: (targets, label: string) => {
        this.asked.set(label, addressOf(targets, label))
        return targets[label]
      },
    })
  }

  isOutdated(targets: LinkTargets): boolean {
    if (targets === this.known) return false
    for (const [label, address] of this.asked) if (addressOf(targets, label) !== address) return true
    this.known = targets
    return false
  }
}

function addressOf(targets: LinkTargets, label: string): string {
  const target = targets[label]
  return target ? `${target.href} ${target.title}` : ''
}
