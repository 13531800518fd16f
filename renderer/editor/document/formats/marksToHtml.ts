import MarkdownIt from 'markdown-it'
import { emphasisPairs } from '../../../markdown'

/** Stars, lines and waves mean here what they mean in answers. */
const emphasis = new MarkdownIt('zero').enable(['emphasis', 'strikethrough']).use(emphasisPairs)
Object.assign(emphasis.renderer.rules, {
  text: (tokens, index) => tokens[index]!.content, // it is HTML already
  s_open: () => '<del>',
  s_close: () => '</del>',
} satisfies typeof emphasis.renderer.rules)

const MARKED = /(?<![\w=])==(?!\s)([^=\n]+)(?<!\s)==(?![\w=])/g

/** "[^…^]" always; "^…^" unless the second sign begins a power of its own, as in "a^2+b^2", or both are eyes. */
const RAISED = /\[\^([^^<>\n]+)\^\]|\^(\d+)\^(?=[a-z])|\^(?!\s|[_.-]\^)([^^<>\n]+)(?<!\s)\^(?![\w{(\\-])/gi

export const marksToHtml = (text: string): string =>
  emphasis
    .renderInline(text)
    .replace(MARKED, '<mark>$1</mark>')
    .replace(RAISED, '<sup data-superscript-notation="true">$1$2$3</sup>')
    // between two of them stands a sign without width, else the cursor couldn't come between
    .replaceAll('</sup><sup', '</sup>\u200B<sup')
