import { callInBridge } from '../contents/execution'
import type { WebContents } from '../contents/webContents'
import { Menu } from '../system/menu'
import { layersOf } from '../windows/layers'
import { windowOf } from '../windows/windowOf'

interface Field {
  x: number
  y: number
  options: { label: string; chosen: boolean; enabled: boolean }[]
}

/**
 * The list of a select field is a window of Chromium's own that no picture shows: a menu takes its place. Answers whether
 * there is such a field.
 */
export async function openSelectField(contents: WebContents, x: number, y: number): Promise<boolean> {
  const field = await callInBridge(contents, findField, { x, y })
  if (!field) return false
  const menu = Menu.buildFromTemplate(
    field.options.map(({ label, chosen, enabled }, index) => ({
      label,
      enabled,
      checked: chosen,
      type: 'radio',
      click: () => void callInBridge(contents, chooseOption, index),
    })),
  )
  const window = windowOf(contents)
  const page = window && layersOf(window).find((layer) => layer.contents === contents)
  const zoom = contents.getZoomFactor()
  menu.popup({ window, x: (page?.x ?? 0) + field.x * zoom, y: (page?.y ?? 0) + field.y * zoom })
  return true
}

/** Runs in the page, as text. */
function findField({ x, y }: { x: number; y: number }): Field | undefined {
  const field = document.elementFromPoint(x, y)?.closest('select')
  if (!field || field.disabled || field.multiple || field.size > 1) return undefined
  field.focus()
  const { left, bottom } = field.getBoundingClientRect()
  return {
    x: left,
    y: bottom,
    options: Array.from(field.options, (option) => ({
      label: option.label,
      chosen: option.selected,
      enabled: !option.disabled,
    })),
  }
}

/** Runs in the page, as text. */
function chooseOption(index: number): void {
  const field = document.activeElement
  if (!(field instanceof HTMLSelectElement) || field.selectedIndex === index) return
  field.selectedIndex = index
  field.dispatchEvent(new Event('input', { bubbles: true }))
  field.dispatchEvent(new Event('change', { bubbles: true }))
}
