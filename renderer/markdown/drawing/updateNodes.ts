import { isFilled, isSamePlace, updatePlace } from './places'

const isText = (node: Node): node is Text => node.nodeType === Node.TEXT_NODE
const isElement = (node: Node): node is Element => node.nodeType === Node.ELEMENT_NODE

function updateAttributes(old: Element, fresh: Element): void {
  for (const name of old.getAttributeNames()) if (!fresh.hasAttribute(name)) old.removeAttribute(name)
  for (const { name, value } of fresh.attributes) if (old.getAttribute(name) !== value) old.setAttribute(name, value)
}

function updateNode(old: ChildNode, fresh: ChildNode): ChildNode {
  if (isFilled(old)) {
    if (fresh instanceof HTMLElement && isSamePlace(old, fresh)) {
      updatePlace(old, fresh)
      return old
    }
    old.replaceWith(fresh)
    return fresh
  }
  if (old.isEqualNode(fresh)) return old
  if (isText(old) && isText(fresh)) {
    // appending leaves a selection in the text where it is
    if (fresh.data.startsWith(old.data)) old.appendData(fresh.data.slice(old.length))
    else old.data = fresh.data
    return old
  }
  if (isElement(old) && isElement(fresh) && old.localName === fresh.localName) {
    updateAttributes(old, fresh)
    updateNodes(old, [...old.childNodes], [...fresh.childNodes], null)
    return old
  }
  old.replaceWith(fresh)
  return fresh
}

/**
 * Makes some neighbouring children of an element look like fresh ones, and keeps what is already right: pictures don't
 * load again, a selection holds. Answers the nodes that stand there now.
 * @param behind the node behind them
 */
export function updateNodes(
  parent: ParentNode & Node,
  old: readonly ChildNode[],
  fresh: readonly ChildNode[],
  behind: ChildNode | null,
): ChildNode[] {
  for (const gone of old.slice(fresh.length)) gone.remove()
  return fresh.map((node, index) => {
    const before = old[index]
    return before ? updateNode(before, node) : parent.insertBefore(node, behind)
  })
}
