/*
 * Shows the figures of a chart as a table, with categories as rows and the series of all layers
 * side by side as columns. A value belongs to the category with the same index, and is written in
 * the format of its series.
 */
import { formatNumber } from '../office/formatNumber'
import css from './ChartTable.module.css'
import type { Chart } from './readChart'

/**
 * Limits the rows only; there is a column for every series.
 */
const MOST = 200

/** The figures of a chart that can't be drawn. */
export function ChartTable({ chart: { title, categories, layers } }: { chart: Chart }) {
  const series = layers.flatMap((layer) => layer.series)
  return (
    <div className={css.figures}>
      <table>
        <caption>{title || '图表'}</caption>
        {series.length > 0 && (
          <thead>
            <tr>
              <td />
              {series.map(({ name }, index) => (
                <th key={index} scope="col">
                  {name}
                </th>
              ))}
            </tr>
          </thead>
        )}
        <tbody>
          {categories.slice(0, MOST).map((category, row) => (
            <tr key={row}>
              <th scope="row">{category}</th>
              {series.map(({ values, format }, index) => (
                <td key={index}>{formatNumber(format, values[row])}</td>
              ))}
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  )
}
