/*
 * Shows example pictures in four columns, and a click hands the picture's description to
 * changeInput. The list is fetched through useLoaded and turned by ofToday before it is kept, so
 * rendering again doesn't reorder it. Failure and waiting return early; the columns are drawn only
 * once there is a list.
 */
import { LoadingRows } from '../../shell/ui/page/LoadingRows'
import { Section } from '../../shell/ui/page/Section'
import { Picture } from '../../shell/ui/things/Picture'
import { useLoaded } from '../../shell/useLoaded'
import { ExamplesFailed } from './ExampleList'
import css from './examples.module.css'
import type { ChangeInput } from './SpecialPane'
import { welcomeTexts } from './texts'
import { getImageExp } from './welcomeApi'

const COLUMNS = [0, 1, 2, 3]
/**
 * The start moves on by this many entries per weekday; it doesn't limit how many are shown.
 */
const PER_DAY = 8

/** Each day of the week begins elsewhere in the list. */
export function ofToday<T>(list: readonly T[], weekday = new Date().getDay()): T[] {
  // With ten entries on weekday 3 the start is 24 % 10 = 4, so entries 4 to 9 come first and 0 to
  // 3 follow. An empty list would give NaN here, hence the 0.
  const start = list.length > 0 ? (PER_DAY * weekday) % list.length : 0
  return [...list.slice(start), ...list.slice(0, start)]
}

export function ImageGenExamples({ changeInput }: { changeInput: ChangeInput }) {
  // A null answer becomes an empty list; otherwise it would look like loading for good.
  const { value, isFailed, retry } = useLoaded(async () => ofToday((await getImageExp()) ?? []))
  if (isFailed) return <ExamplesFailed onRetry={retry} />
  if (!value) return <LoadingRows />
  return (
    <Section title={welcomeTexts.oneClickGen}>
      <div className={css.pictures}>
        {COLUMNS.map((column) => (
          <div key={column}>
            {value.map(
              ({ imageUrl, content }, index) =>
                index % COLUMNS.length === column && (
                  <button
                    key={imageUrl}
                    type="button"
                    aria-label={`${welcomeTexts.imgGenerate}：${content}`}
                    data-tall={index % 3 === 0}
                    onClick={() => changeInput(content)}
                  >
                    <Picture src={imageUrl} loading="lazy" />
                    <span>
                      {content}
                      <strong>{welcomeTexts.imgGenerate}</strong>
                    </span>
                  </button>
                ),
            )}
          </div>
        ))}
      </div>
    </Section>
  )
}
