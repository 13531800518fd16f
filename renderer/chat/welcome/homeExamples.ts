import type { Example } from './ExampleList'
import { getHomeConfig } from './welcomeApi'

/** The examples of one place. */
export async function loadChildren(key: string): Promise<Example[]> {
  const list: unknown = (await getHomeConfig(key))?.configs?.[0]?.childList ?? []
  if (!Array.isArray(list)) {
    console.warn('输入必须是数组')
    return []
  }
  return list.map(({ childName, prompt }) => ({ name: String(childName), text: String(prompt || childName) }))
}

/** From the first "#" on the name is a tag: "… #English". */
export function splitTag(example: Example): Example {
  const start = example.name.indexOf('#')
  if (start < 0) return example
  return { ...example, name: example.name.slice(0, start).trim(), tag: example.name.slice(start).trim() }
}
