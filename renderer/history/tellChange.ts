import { tell } from '../shell/host'

/** Other pages load their lists again, and leave what is gone. */
export function tellChange(deleted: number[] = []): void {
  tell('history:list-changed')
  tell('conversations:changed', deleted)
}
