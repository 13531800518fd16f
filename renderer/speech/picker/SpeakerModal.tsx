/*
 * Lets the user choose a Chinese and an English voice, the speed and whether reading starts while
 * an answer is still being written. What is shown comes from the activeVcn atom, which followVoice
 * keeps in step with the store and other windows. Each control hands only its own fields to save;
 * saveVoice merges them into the current choice and puts the former one back when storing fails,
 * so the controls return by themselves.
 */
import { Radio, Slider, Switch } from 'antd'
import { useAtomValue } from 'jotai'
import { useEffect, useState } from 'react'
import { tellFailure } from '../../shell/tellFailure'
import { Row, RowGroup } from '../../shell/ui/rows/Row'
import { Section } from '../../shell/ui/page/Section'
import { followVoice, saveVoice } from '../choice'
import { activeVcn } from '../state'
import { type ActiveVcn, normalizeActiveVcn, vcnCnJsonEn, vcnList } from '../voices'
import css from './SpeakerModal.module.css'
import { VoiceRow } from './VoiceRow'

const speedMarks = { 0: '慢', 50: '正常', 100: '快' }

/**
 * Not awaited by the controls: the atom changes at once, and a failure is told here.
 */
const save = (change: Partial<ActiveVcn>): void => {
  saveVoice(change).catch((error: unknown) => tellFailure(error, '没能保存，请重试'))
}

/** Which voices read answers aloud, and how. */
export function SpeakerModal() {
  const { cn, en, speed, autoStreamTts } = normalizeActiveVcn(useAtomValue(activeVcn))
  // followVoice returns what ends it, which becomes the effect's cleanup.
  useEffect(() => followVoice(), [])
  return (
    <>
      <Section title="中文声音">
        <Radio.Group
          className={css.voices}
          name="cn-voice"
          value={cn}
          onChange={({ target }) => {
            // The group reports only the id; the other fields to be stored come from the list. An
            // id that isn't in it saves nothing.
            const voice = vcnList.find(({ vcn }) => vcn === target.value)
            if (voice)
              save({ cn: voice.vcn, cnName: voice.name, cnImg: voice.imgUrl, cnResId: '', isDialect: voice.isDialect })
          }}
        >
          <RowGroup label="中文声音">
            {vcnList.map((voice) => (
              <VoiceRow
                key={voice.vcn}
                voice={voice}
                speed={speed}
                sample={`你好，我是${voice.name}，很高兴为你朗读。`}
              />
            ))}
          </RowGroup>
        </Radio.Group>
      </Section>
      <Section title="英文声音">
        <Radio.Group
          className={css.voices}
          name="en-voice"
          value={en}
          onChange={({ target }) => {
            const voice = vcnCnJsonEn.find(({ vcn }) => vcn === target.value)
            if (voice) save({ en: voice.vcn, enImg: voice.imgUrl })
          }}
        >
          <RowGroup label="英文声音">
            {vcnCnJsonEn.map((voice) => (
              <VoiceRow
                key={voice.vcn}
                voice={voice}
                speed={speed}
                sample={`Hello, I'm ${voice.name}. Nice to meet you.`}
              />
            ))}
          </RowGroup>
        </Radio.Group>
      </Section>
      <Section title="朗读">
        <RowGroup>
          <Row title="语速" end={<Speed speed={speed} />} />
          <Row
            title="边生成边朗读"
            note="回答还没写完就开始朗读。"
            end={
              <Switch
                aria-label="边生成边朗读"
                checked={autoStreamTts}
                onChange={(on) => save({ autoStreamTts: on })}
              />
            }
          />
        </RowGroup>
      </Section>
    </>
  )
}

/**
 * Keeps the moving handle apart from the stored speed, so a drag from 50 to 80 shows 60 and 70 on
 * the way but saves only 80.
 */
function Speed({ speed }: { speed: number }) {
  /** While the handle is moved. */
  const [moved, setMoved] = useState<number>()
  return (
    <Slider
      className={css.speed}
      step={10}
      marks={speedMarks}
      value={moved ?? speed}
      ariaLabelForHandle="语速"
      onChange={setMoved}
      onChangeComplete={(wanted) => {
        // From here the slider follows the stored speed again. It doesn't jump back, because
        // saveVoice sets the atom before it first waits.
        setMoved(undefined)
        save({ speed: wanted })
      }}
    />
  )
}
