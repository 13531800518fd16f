import type { MindMapNode } from './readMindMap'
import css from './MindMap.module.css'

/** Trees that grow downwards, so that they fit into any width. */
export const MindMap = ({ roots }: { roots: readonly MindMapNode[] }) => (
  <div role="group" aria-label="脑图" className={css.map}>
    <Nodes nodes={roots} />
  </div>
)

const Nodes = ({ nodes }: { nodes: readonly MindMapNode[] }) => (
  <ul>
    {nodes.map(({ text, children }, index) => (
      <li key={index}>
        <span>{text}</span>
        {children.length > 0 && <Nodes nodes={children} />}
      </li>
    ))}
  </ul>
)
