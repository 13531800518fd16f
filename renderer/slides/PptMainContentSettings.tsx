/*
 * Lets the user choose what the deck's pages are written from and manages the reference files. The
 * settings are read from the maker's state and written back through maker.change, so nothing of
 * them is kept here. The files live in the maker's queue: new ones go through maker.addFiles,
 * which also switches the deck to "docs", while removing and retrying act on the queue directly.
 * Only the pasting dialog and the opened file are local state.
 */
import { Button, Radio, Segmented } from 'antd'
import { useState } from 'react'
import { useStore } from 'zustand'
import { Icon } from '../shell/ui/marks/Icon'
import { FileTile } from '../shell/ui/things/FileTile'
import { extensionOf } from '../shell/utilities/fileKinds'
import { acceptOf, chooseFiles, fileSizeText, type QueuedFile, rulesOf, tileStateOf } from '../uploads'
import type { DeckSettings } from './generationParams'
import { THESIS } from './options'
import type { OutlineMaker } from './OutlineMaker'
import { PasteTextDialog } from './PasteTextDialog'
import css from './PptSettingsColumn.module.css'
import { ReferenceFileDialog } from './ReferenceFileDialog'
import { slideTexts as texts } from './texts'

/**
 * Taken from DeckSettings, so the choices below follow its type.
 */
type ContentConfig = DeckSettings['mainContentConfig']

/** What the pages are written from: what the model knows, the web, or reference files. */
export function PptMainContentSettings({ maker }: { maker: OutlineMaker }) {
  const deck = useStore(maker.state, (state) => state.deck)
  // Selects a boolean, so that the progress of an upload doesn't draw the whole section again. It
  // stands before the early return because hooks must run in the same order each time.
  const hasFiles = useStore(maker.files.files, (files) => files.length > 0)
  if (!deck) return null
  const { mainContentConfig: config, askParamsCopy } = deck
  // A thesis with reference files can't leave them or change how they are used, nor take more
  // through the buttons. Its files can still be removed; once the last has gone, the controls work
  // again.
  const isFixed = askParamsCopy.taskType === THESIS && hasFiles
  // Merges into the configuration as it is at the call, not as it was drawn. The merge is shallow:
  // a change of docs replaces that whole object, while type and isOnlineSearch stay.
  const set = (change: Partial<ContentConfig>): void =>
    maker.change((now) => ({ mainContentConfig: { ...now.mainContentConfig, ...change } }))
  // Choosing "docs" turns the web search off, and going back to "base" doesn't restore it: a deck
  // that had isOnlineSearch true comes back with false, so the first choice is then marked.
  return (
    <section className={css.group}>
      <h2>{texts.mainContentSettings}</h2>
      <Segmented<ContentConfig['type']>
        block
        aria-label={texts.mainContentSettings}
        disabled={isFixed}
        options={[
          { value: 'base', label: texts.aipptDefault },
          { value: 'docs', label: texts.aipptReference },
        ]}
        value={config.type}
        onChange={(type) => set(type === 'docs' ? { type, isOnlineSearch: false } : { type })}
      />
      {config.type === 'base' ? (
        <Radio.Group
          vertical
          aria-label={texts.aipptDefault}
          value={config.isOnlineSearch}
          onChange={({ target }) => set({ isOnlineSearch: target.value as boolean })}
          options={[
            { value: false, label: <Choice name={texts.aiModelGen} note={texts.aiModelTip} /> },
            { value: true, label: <Choice name={texts.aiSearchGen} note={texts.aiSearchTip} /> },
          ]}
        />
      ) : (
        <>
          <ReferenceFiles maker={maker} disabled={isFixed} />
          <Radio.Group
            vertical
            aria-label={texts.aipptReference}
            disabled={isFixed}
            value={config.docs.type}
            onChange={({ target }) => set({ docs: { type: target.value as ContentConfig['docs']['type'] } })}
            options={[
              { value: 'noExpand', label: texts.revertOriText },
              { value: 'expand', label: texts.expandOriText },
            ]}
          />
        </>
      )}
    </section>
  )
}

const Choice = ({ name, note }: { name: string; note: string }) => (
  <span className={css.option}>
    {name}
    <small>{note}</small>
  </span>
)

/**
 * Mounted only while the type is "docs". Switching to "base" discards its local state, but the
 * files stay in the maker's queue and are there again afterwards.
 */
function ReferenceFiles({ maker, disabled }: { maker: OutlineMaker; disabled: boolean }) {
  const files = useStore(maker.files.files)
  const [isPasting, setPasting] = useState(false)
  // The preview needs a stored link: opening a tile whose file has none yet sets this, but shows
  // no dialog.
  const [opened, setOpened] = useState<QueuedFile>()
  // The picker is given the general rules; maker.addFiles works out its own, which also regard
  // whether the deck is a thesis.
  const choose = async (): Promise<void> =>
    maker.addFiles(await chooseFiles({ accept: acceptOf(rulesOf('MultiDocumentone')), multiple: true }))
  // On a blank text maker.addText tells the user and returns false, so the pasting dialog stays
  // open for another attempt.
  return (
    <>
      {files.length === 0 ? (
        <p className={css.empty}>
          <strong>{texts.dropHere}</strong>
          {texts.aipptUploadTip}
        </p>
      ) : (
        <div className={css.files}>
          {files.map((file) => (
            <FileTile
              key={file.id}
              name={file.name}
              // a report has its title for a name
              extension={extensionOf(file.name) || 'doc'}
              size={file.size === undefined ? undefined : fileSizeText(file.size)}
              state={tileStateOf(file)}
              onOpen={() => setOpened(file)}
              onRemove={() => maker.files.remove(file.id)}
              onRetry={() => maker.files.retry(file.id)}
            />
          ))}
        </div>
      )}
      <div className={css.buttons}>
        <Button disabled={disabled} icon={<Icon name="up" size={16} />} onClick={() => void choose()}>
          {texts.aipptUpload}
        </Button>
        <Button disabled={disabled} icon={<Icon name="copy" size={16} />} onClick={() => setPasting(true)}>
          {texts.pasteText}
        </Button>
      </div>
      {opened?.stored && (
        <ReferenceFileDialog name={opened.name} link={opened.stored} onClose={() => setOpened(undefined)} />
      )}
      <PasteTextDialog
        open={isPasting}
        onCancel={() => setPasting(false)}
        handleNext={(text) => maker.addText(text) && setPasting(false)}
      />
    </>
  )
}
