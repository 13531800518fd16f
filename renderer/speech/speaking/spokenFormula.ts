/** What a voice can say in place of a command of the typesetter. */
const SIGNS: Record<string, string> = {
  times: '×',
  cdot: '×',
  div: '÷',
  pm: '±',
  approx: '≈',
  ne: '≠',
  neq: '≠',
  le: '≤',
  leq: '≤',
  ge: '≥',
  geq: '≥',
  mid: ' ',
  to: '，',
  Rightarrow: '，',
  alpha: 'α',
  beta: 'β',
  gamma: 'γ',
  delta: 'δ',
  Delta: 'Δ',
  theta: 'θ',
  lambda: 'λ',
  mu: 'μ',
  pi: 'π',
  sigma: 'σ',
  omega: 'ω',
  infty: '∞',
  quad: ' ',
  left: '',
  right: '',
}

const FRACTION = /\\[dt]?frac\{([^{}]*)\}\{([^{}]*)\}/g

const grouped = (part: string): string => (/[\s+\-/]/.test(part.trim()) ? `(${part})` : part)

/** A formula as text; empty for matrices and whatever else can only be seen. */
export function spokenFormula(formula: string): string {
  let text = formula
    .replace(/\\(?:text|mathrm|mathbf|operatorname)\{([^{}]*)\}/g, '$1')
    .replace(/\\[,;:! ]/g, ' ')
    .replace(/\\([%$&#])/g, '$1')
    .replace(/\\([a-zA-Z]+)/g, (command, name: string) => SIGNS[name] ?? command)
  // the inner ones first
  for (let before = ''; before !== text;) {
    before = text
    text = text
      .replace(FRACTION, (_whole, above: string, below: string) => `${grouped(above)}/${grouped(below)}`)
      .replace(/\\sqrt\{([^{}]*)\}/g, '√$1')
  }
  return text.includes('\\') ? '' : text.replace(/[{}]/g, '')
}
