/*
 * Loads the deck templates and shows them as a grid of buttons, with the one held in templateAtom
 * pressed. The list is kept at module level, so a later mount takes it from there instead of
 * asking the service again. A click only writes the id to the shared atom; using it for a deck is
 * left to the atom's readers.
 */
import { useAtom } from 'jotai'
import { SharedLoad } from '../shell/api/sharedLoad'
import { LoadingRows } from '../shell/ui/page/LoadingRows'
import { StateNotice } from '../shell/ui/page/StateNotice'
import { isWebAddress } from '../shell/openLink'
import { useLoaded } from '../shell/useLoaded'
import { firstText, listOfFields } from '../conversation'
import css from './PptTemplateCards.module.css'
import { getPptModal } from './slidesApi'
import { templateAtom } from './template'

interface Template {
  id: string
  thumbnail: string
}

/** What was found once stays for the life of the page. */
let known: Template[] = []
const templates = new SharedLoad(async () => {
  // An entry without a readable id is dropped, since the id is both the React key and the value
  // that gets chosen. A missing thumbnail doesn't drop the entry; its button is then drawn without
  // an image.
  const found = listOfFields(await getPptModal()).flatMap(({ id, thumbnail }) =>
    firstText(id) ? { id: firstText(id), thumbnail: firstText(thumbnail) } : [],
  )
  // Thrown rather than returned: the component takes an empty list for one that is still loading,
  // so it would show loading rows without end and offer no retry.
  if (found.length === 0) throw new Error('There are no templates')
  return (known = found)
})

/** All templates; the chosen one holds for the next deck, wherever that is made. */
export function PptTemplateCards() {
  // The default fills in while the hook has no value yet, so templates found earlier appear at the
  // first render.
  const {
    value = known,
    isFailed,
    retry,
  } = useLoaded(() => (known.length > 0 ? Promise.resolve(known) : templates.read()))
  const [chosen, choose] = useAtom(templateAtom)
  if (isFailed) return <StateNotice kind="failed" title="模板没能加载" action={{ label: '重试', onClick: retry }} />
  if (value.length === 0) return <LoadingRows label="正在加载模板" />
  return (
    <div role="group" aria-label="PPT模板" className={css.grid}>
      {value.map(({ id, thumbnail }, index) => (
        <button
          key={id}
          type="button"
          aria-label={`模板 ${index + 1}`}
          aria-pressed={id === chosen}
          onClick={() => choose(id)}
        >
          {isWebAddress(thumbnail) && <img src={thumbnail} alt="" loading="lazy" />}
        </button>
      ))}
    </div>
  )
}
