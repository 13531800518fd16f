interface Choice {
  /** Extensions with their dots, or types, joined by ",". */
  accept: string
  multiple?: boolean
}

/** Opens the system's file dialog, which browsers allow only right after a click or a key. Cancelled: no files. */
export function chooseFiles({ accept, multiple = false }: Choice): Promise<File[]> {
  const input = document.createElement('input')
  Object.assign(input, { type: 'file', hidden: true, accept, multiple })
  return new Promise<File[]>((resolve) => {
    input.onchange = () => resolve([...(input.files ?? [])])
    input.oncancel = () => resolve([])
    // what isn't in the page may be collected before the user has chosen
    document.body.append(input)
    input.click()
  }).finally(() => input.remove())
}
