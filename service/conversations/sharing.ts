/*
 * Keeps chosen turns under a random key and shows them as a plain web page to whoever sends that
 * key. `share` fills the map that the route reads; an unknown key gets a page with status 404.
 */
import { randomBytes } from 'node:crypto'
import type { Route } from '../http/routes'
import { send } from '../http/send'
import { keptMap } from '../keeping/kept'
import { escapeHtml, page } from '../sites/layout'
import type { Turn } from './store'

const shared = keptMap<string, { name: string; turns: Turn[] }>('shared turns')

/** Keeps chosen rounds under a key that anyone may read by. */
export function share(name: string, turns: Turn[]): string {
  // Twelve bytes make 16 characters, none of which needs encoding in a query.
  const key = randomBytes(12).toString('base64url')
  shared.set(key, { name, turns: [...turns] })
  return key
}

export const sharingRoutes: Route[] = [
  {
    method: 'GET',
    path: 'share/conversations',
    answer: (call) => {
      const found = shared.get(call.text('key'))
      if (!found) return send(call, 'text/html', page('分享已失效', '<p>请向分享者要一个新的链接。</p>'), 404)
      const rounds = found.turns.map(({ question, steps }) => {
        // Steps of other kinds leave no trace, so an answer without text shows as an empty block.
        const answer = steps.map((step) => (step.kind === 'text' ? step.text : '')).join('')
        return `<p class="question">${escapeHtml(question)}</p><div class="answer">${escapeHtml(answer)}</div>`
      })
      send(call, 'text/html', page(found.name, `<p class="soft">来自 Ondrel 的对话分享</p>${rounds.join('')}`))
    },
  },
]
