import type { CSSProperties } from 'react'
import { formatFigure } from './formatFigure'
import type { Chart } from './readChart'

const MOST = 200
const cell: CSSProperties = { padding: '4px 10px', border: '1px solid #e0e0e0', textAlign: 'start', fontWeight: 400 }

/** The figures of a chart that can't be drawn. Styled here, as it is also shown in frames without our style sheets. */
export function ChartTable({ chart: { title, categories, layers } }: { chart: Chart }) {
  const series = layers.flatMap((layer) => layer.series)
  return (
    <div
      style={{
        height: '100%',
        overflow: 'auto',
        background: '#fff',
        color: '#242424',
        font: '13px system-ui, sans-serif',
      }}
    >
      <table style={{ borderCollapse: 'collapse', margin: '8px auto' }}>
        <caption style={{ padding: 8, fontWeight: 600 }}>{title || '图表'}</caption>
        {series.length > 0 && (
          <thead>
            <tr>
              <td style={cell} />
              {series.map(({ name }, index) => (
                <th key={index} scope="col" style={cell}>
                  {name}
                </th>
              ))}
            </tr>
          </thead>
        )}
        <tbody>
          {categories.slice(0, MOST).map((category, row) => (
            <tr key={row}>
              <th scope="row" style={cell}>
                {category}
              </th>
              {series.map(({ values, format }, index) => (
                <td key={index} style={{ ...cell, textAlign: 'end' }}>
                  {formatFigure(values[row] ?? '', format)}
                </td>
              ))}
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  )
}
