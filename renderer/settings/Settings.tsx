/*
 * Shows the settings as a list of sections beside the content of the chosen one, with a search
 * over the listed sections. A search hides the content and puts results in its place. Opening a
 * result clears the search, changes the section and leaves the title in `wanted`, until
 * `BringIntoView` has found the row and clears it. Around this, the other sections are fetched
 * ahead, Escape asks the host to close the window, and a dot marks the shortcuts until they are
 * opened.
 */
import { useAtomValue } from 'jotai'
import { Suspense, useEffect, useLayoutEffect, useRef, useState } from 'react'
import type { SettingsSection } from '../../shared/channels/featureWindows'
import { ask } from '../shell/host'
import { permissionAtom } from '../shell/state/account'
import { useSignedIn } from '../shell/state/signedIn'
import { LoadingRows } from '../shell/ui/page/LoadingRows'
import { PageHeader } from '../shell/ui/page/PageHeader'
import { Row, RowGroup } from '../shell/ui/rows/Row'
import { Section } from '../shell/ui/page/Section'
import { SearchField } from '../shell/ui/page/SearchField'
import { NavigationEntry, SideNavigation } from '../shell/ui/page/SideNavigation'
import { Chevron } from './Chevron'
import { findSettings, type SettingsSearchEntry } from './findSettings'
import { SearchEngineModal } from './general/SearchEngineModal'
import { findSection, sections } from './sections'
import css from './Settings.module.css'
import { useSection } from './useSection'
import { useSettingsData } from './useSettingsData'

/** Everything that the user may set, a section at a time: in a window of its own or in a tab. */
export function Settings() {
  const [section, setSection] = useSection()
  const [search, setSearch] = useState('')
  const [wanted, setWanted] = useState<string>()
  const content = useRef<HTMLElement>(null)
  const seen = useSeenShortcuts()
  const signedIn = useSignedIn()
  // Anything but a clear true, a missing permission too, keeps the section out of the list.
  const mayRemember = useAtomValue(permissionAtom).ondrel_memory_gray === true
  useSettingsData()
  useEffect(closeOnEscape, [])
  useEffect(fetchOthers, [])

  const isMissing: Partial<Record<SettingsSection, boolean>> = {
    profile: !signedIn,
    individuation: !signedIn || !mayRemember,
  }
  const listed = sections.filter(({ id }) => !isMissing[id])
  // Looked up apart from `listed`: leaving a section out of the navigation and the search doesn't
  // by itself close it if it is the current one.
  const entry = findSection(section)
  const isSearching = search.trim() !== ''

  const open = (id: string): void => {
    if (id === 'shortcut') seen.remember()
    setSearch('')
    setSection(id)
  }
  // The title and the section change in one go, so the new content already comes with the wish to
  // find the row in it.
  const openResult = (result: SettingsSearchEntry): void => {
    setWanted(result.title)
    open(result.section)
  }
  // The results stand before the hidden content in `main`, so the first match is the first result.
  const enterResults = (): void => content.current?.querySelector<HTMLElement>('li button')?.focus()

  return (
    <div className={css.settings}>
      <SideNavigation label="设置分类">
        <SearchField
          className={css.search}
          label="搜索设置项"
          value={search}
          onChange={setSearch}
          onLeave={enterResults}
        />
        {listed.map(({ id, title, group, icon }, index) => (
          <div key={id}>
            {group !== listed[index - 1]?.group && <h2>{group}</h2>}
            <NavigationEntry
              icon={icon}
              title={title}
              isCurrent={id === section}
              isNew={id === 'shortcut' && seen.isNew}
              onOpen={() => open(id)}
            />
          </div>
        ))}
      </SideNavigation>
      <main ref={content} aria-label="设置内容">
        <div className={css.column}>
          <PageHeader title={isSearching ? '搜索结果' : (entry?.title ?? '')} drawn />
          {isSearching && <Results results={findSettings(search, listed)} onOpen={openResult} />}
          {/* it stays, with what is being written in it */}
          <div hidden={isSearching}>
            <Suspense key={section} fallback={<LoadingRows />}>
              {entry && <entry.Content openSection={setSection} />}
              {wanted !== undefined && <BringIntoView title={wanted} onDone={() => setWanted(undefined)} />}
            </Suspense>
          </div>
        </div>
      </main>
      <SearchEngineModal />
    </div>
  )
}

function Results({ results, onOpen }: { results: SettingsSearchEntry[]; onOpen: (one: SettingsSearchEntry) => void }) {
  if (results.length === 0) return <p className={css.nothing}>没有找到相关设置</p>
  // a setting stands under its section, a whole section under its group
  const headingOf = ({ section, title }: SettingsSearchEntry): string => {
    // A hit on a whole section would otherwise stand under a heading with its own name, so it gets
    // the group instead.
    const own = findSection(section)
    return (own?.title === title ? own.group : own?.title) ?? ''
  }
  // A set keeps the order in which headings first appear. Results under A, B, A become A with two
  // rows and then B with one, so the best place of a heading decides.
  return [...new Set(results.map(headingOf))]
    .map((heading) => ({ heading, found: results.filter((result) => headingOf(result) === heading) }))
    .map(({ heading, found }) => (
      <Section key={heading} title={heading}>
        <RowGroup>
          {found.map((result) => (
            <Row key={result.title} title={result.title} end={<Chevron />} onOpen={() => onOpen(result)} />
          ))}
        </RowGroup>
      </Section>
    ))
}

/** Mounted behind a section's content, and so only once that is there. The keyboard goes on from the found row. */
function BringIntoView({ title, onDone }: { title: string; onDone: () => void }) {
  const mark = useRef<HTMLSpanElement>(null)
  // Without a list of dependencies this runs after every render, but `onDone` clears the title and
  // so unmounts it after the first.
  useLayoutEffect(() => {
    const content = mark.current?.closest('main')
    // The search was cleared in the same update, so rows of results are no longer here to be
    // mistaken for the setting. A row is known by how its text begins: its title has to come first
    // in it.
    const row = Array.from(content?.querySelectorAll('li') ?? []).find((one) => one.textContent.startsWith(title))
    row?.scrollIntoView({ block: 'center' })
    // Without such a row the first control of the whole content gets the focus, so the keyboard
    // still lands in the section.
    const target = (row ?? content)?.querySelector<HTMLElement>('button, input, [tabindex="0"]')
    // A plain focus may scroll too and undo the centring above.
    target?.focus({ preventScroll: true })
    onDone()
  })
  return <span ref={mark} hidden />
}

/** While the user reads the first section, so that the others show without a pause. */
function fetchOthers(): () => void {
  const idle = requestIdleCallback(() => {
    // what fails now is fetched again when it is opened
    for (const { load } of sections) load().catch(() => {})
  })
  // This stops only what hasn't begun. Once the callback has run, the fetches go on.
  return () => cancelIdleCallback(idle)
}

/** The host refuses it in a tab: there Escape does nothing. */
function closeOnEscape(): () => void {
  const handleKeyDown = (event: KeyboardEvent): void => {
    // The listener sits on the window and hears the key after the elements inside. One that used
    // it up has prevented its default, and an Escape within a dialog is meant for that dialog.
    if (event.key !== 'Escape' || event.defaultPrevented) return
    if (event.target instanceof Element && event.target.closest('[role=dialog]')) return
    ask('feature-window:close-settings').catch(() => {})
  }
  window.addEventListener('keydown', handleKeyDown)
  return () => window.removeEventListener('keydown', handleKeyDown)
}

/** The dot that points to the shortcuts until the user has opened them. */
function useSeenShortcuts() {
  // False until the store has answered, so the dot doesn't flash for those who have seen it. If
  // the store fails, it stays away.
  const [isNew, setNew] = useState(false)
  useEffect(() => {
    ask('store:get', 'hasSeenQuick', false).then(
      (seen) => setNew(seen !== true),
      () => {},
    )
  }, [])
  const remember = (): void => {
    // The dot goes at once, without waiting for the store. If saving fails, it is gone only until
    // the settings are opened anew.
    setNew(false)
    ask('store:set', 'hasSeenQuick', true).catch((error: unknown) => console.warn('The dot will show again', error))
  }
  return { isNew, remember }
}
