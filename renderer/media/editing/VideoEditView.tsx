/*
 * Lets the user change the person, voice, music and backgrounds of a film and posts the result as
 * a new one. Defaults come from the loaded lists and are worked out on each render, while the
 * state holds only what the user changed; both are merged into choice, which feeds the preview,
 * the tabs and the posted content. Backgrounds are kept by sentence number, the rest once for the
 * whole film. After a successful post the dialog closes and the page is loaded again.
 */
import { Button, Segmented } from 'antd'
import { useState } from 'react'
import type { VmsConfigList } from '../../../shared/service/films'
import type { ChatAnswerRecord } from '../../conversation'
import { configuration } from '../../shell/configuration'
import { loadable } from '../../shell/loadable'
import { tellFailure } from '../../shell/tellFailure'
import { LoadingRows } from '../../shell/ui/page/LoadingRows'
import { Picture } from '../../shell/ui/things/Picture'
import { StateNotice } from '../../shell/ui/page/StateNotice'
import { useLoaded } from '../../shell/useLoaded'
import { getAllBackgroundList } from '../filmsApi'
import { MediaBox } from '../MediaBox'
import { useFilmTarget } from '../mediaPage'
import { postFilm } from '../postFilm'
import { BackgroundChoice } from './BackgroundChoice'
import css from './editing.module.css'
import { type FilmChoice, piecesOf, writeEditedFilm } from './editedFilm'
import { loadFilmChoices } from './filmChoices'
import { VoiceChoice } from './VoiceChoice'

interface VideoEditViewProps {
  vmProps: ChatAnswerRecord
  onClose: () => void
}

/**
 * Fixed with as const, so that Tab becomes the union of the three values instead of string.
 */
const VIDEO_EDIT_TABS = [
  { value: 'vm', label: '形象' },
  { value: 'bg', label: '背景' },
  { value: 'voice', label: '声音' },
] as const
type Tab = (typeof VIDEO_EDIT_TABS)[number]['value']

/**
 * Takes the first entry of each list as the default. If one list is empty there is no full choice,
 * and the button that makes the film stays disabled.
 */
const firstOf = ({ ava: [avatar], speaker: [speaker], bgm: [music] }: VmsConfigList) =>
  avatar && speaker && music && { avatar, speaker, music }

/** Makes another film of one: who speaks, with which voice and music, in front of what. */
export function VideoEditView({ vmProps, onClose }: VideoEditViewProps) {
  const page = useFilmTarget()
  // Split once on mount. The active sentence, the picked pictures and the candidate rows all refer
  // to pieces by index, so their order must not change while the dialog is open.
  const [pieces] = useState(() => piecesOf(vmProps))
  const choices = useLoaded(loadFilmChoices)
  const candidates = useLoaded(() => getAllBackgroundList(pieces))
  const [tab, setTab] = useState<Tab>('vm')
  const [sentence, setSentence] = useState(0)
  // Only what the user picked. An entry here or in pictures makes the box hold work, so defaults
  // must not be written into either.
  const [chosen, setChosen] = useState<Partial<FilmChoice>>({})
  // Picked background addresses by sentence number. A sentence without an entry keeps its
  // proposal.
  const [pictures, setPictures] = useState<Readonly<Record<number, string>>>({})
  const [isMaking, setMaking] = useState(false)

  const { value: lists } = choices
  const first = lists && firstOf(lists)
  // A pick wins, then the first candidate, and until candidates are there, the configured
  // background. With two sentences and pictures { 1: 'b' }, sentence 0 takes its first candidate
  // and sentence 1 takes 'b'. A loaded but empty row gives undefined.
  const backgrounds = pieces.map((_piece, index) => {
    const proposed = candidates.value ? candidates.value[index]?.[0]?.url : configuration.films.background
    return pictures[index] ?? proposed
  })
  // The order matters: chosen overrides the defaults in first. Picking only an avatar keeps the
  // default speaker and music.
  const choice = first && { ...first, ...chosen, backgrounds }

  const make = async (): Promise<void> => {
    // The state also guards against a second start while a film is being made.
    if (!choice || isMaking) return
    setMaking(true)
    try {
      // Written inside the try, so an error in building the content is told like a failed post.
      const content = writeEditedFilm(pieces, choice)
      const film = { ask: '以下是为您生成的新视频', type: 'multi_video_edited', thumbUrl: backgrounds[0] } as const
      if ((await postFilm(page, { ...film, content })) === undefined) return
    } catch (error) {
      // Frees the button again; the dialog stays open with all picks, ready for another attempt.
      setMaking(false)
      return tellFailure(error, '视频生成失败！')
    }
    // Closes before the reload, so the user doesn't wait for it in the dialog. Both stand outside
    // the try, as the film is already posted and a failing reload must not be told as a failed
    // film.
    onClose()
    await page.reload()
  }

  return (
    <MediaBox
      title="编辑视频"
      size="wide"
      holdsWork={isMaking || Object.keys({ ...chosen, ...pictures }).length > 0}
      onClose={onClose}
      footer={
        <>
          <Button onClick={onClose}>取消编辑</Button>
          <Button type="primary" loading={isMaking} disabled={!choice} onClick={() => void make()}>
            生成视频
          </Button>
        </>
      }
    >
      <div className={css.editor}>
        <figure className={css.preview}>
          <div>
            {backgrounds[sentence] && <img src={loadable(backgrounds[sentence])} alt="" />}
            {choice && <img src={loadable(choice.avatar.picUrl)} alt={choice.avatar.name} />}
          </div>
          <figcaption>
            <p>{pieces[sentence]}</p>
            {choice && `${choice.speaker.name} · ${choice.music.name}`}
          </figcaption>
        </figure>
        <div className={css.choices}>
          <Segmented block aria-label="要改的" options={[...VIDEO_EDIT_TABS]} value={tab} onChange={setTab} />
          <div className={css.panel}>
            {choices.isFailed ? (
              <StateNotice kind="failed" title="没能加载" action={{ label: '重试', onClick: choices.retry }} />
            ) : !lists || !choice ? (
              <LoadingRows count={4} />
            ) : tab === 'vm' ? (
              <div className={css.people}>
                {lists.ava.map((avatar) => (
                  <button
                    key={avatar.oldId}
                    type="button"
                    aria-pressed={avatar.picUrl === choice.avatar.picUrl}
                    onClick={() => setChosen({ ...chosen, avatar })}
                  >
                    <Picture src={avatar.picUrl} />
                    {avatar.name}
                  </button>
                ))}
              </div>
            ) : tab === 'bg' ? (
              <BackgroundChoice
                pieces={pieces}
                candidates={candidates}
                sentence={sentence}
                onSentence={setSentence}
                chosen={backgrounds[sentence]}
                onChoose={(url) => setPictures({ ...pictures, [sentence]: url })}
              />
            ) : (
              <VoiceChoice lists={lists} choice={choice} onChoose={(change) => setChosen({ ...chosen, ...change })} />
            )}
          </div>
        </div>
      </div>
    </MediaBox>
  )
}
