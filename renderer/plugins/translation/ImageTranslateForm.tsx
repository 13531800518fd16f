/*
 * Takes one picture and a pair of languages for a translation. Files pass through `take`, which
 * measures them before the queue uploads them, and language changes pass through `choose`, which
 * keeps to the pairs on offer. The dialog around the form calls getData through the ref, which
 * returns a question only when both are ready.
 */
import { type Ref, useEffect, useImperativeHandle, useState } from 'react'
import { cutName } from '../../../shared/cutName'
import { popups } from '../../shell/popups'
import { PictureTile } from '../../shell/ui/things/PictureTile'
import { type FileRules, getImageWh, judge, tileStateOf, UploadQueue } from '../../uploads'
import type { DialogForm } from '../DialogForm'
import type { DialogQuestion } from '../dialogQuestion'
import { FileDrop } from '../FileDrop'
import { storeInspected } from '../storing'
import { LanguageChoice } from './LanguageChoice'
import { choosePictureLanguage, type LanguagePair, PICTURE_LANGUAGES, refusalOfPair } from './languages'

const NAME_LENGTH = 10
/** Pixels. */
const SMALLEST = 200
const rules: FileRules = {
  kinds: [{ accept: ['jpg', 'jpeg', 'png', 'bmp'], size: 4, tooLarge: '文件大小不能超过4MB!' }],
  count: 1,
  isStrict: true,
}

export function ImageTranslateForm({ ref }: { ref: Ref<DialogForm<DialogQuestion>> }) {
  const [pair, setPair] = useState<LanguagePair>({})
  const [queue] = useState(() => new UploadQueue({ rules, store: storeInspected }))
  // Clears the queue when the form goes away, so no upload outlives it in there.
  useEffect(() => () => queue.clear(), [queue])

  useImperativeHandle(ref, () => ({
    getData() {
      const [picture] = queue.files.getState()
      // A picture that is still uploading or has failed counts as none.
      const imgUrl = picture?.status === 'ready' ? picture.stored : undefined
      // The languages are judged first; the missing picture is named only when nothing is wrong
      // with them.
      const refusal = refusalOfPair(pair) ?? (imgUrl ? undefined : '请先选择图片并上传')
      // Without a refusal there is a picture with an address. Asking for both again tells
      // TypeScript so.
      if (refusal || !picture || !imgUrl) {
        void popups.message.warning(refusal)
        return undefined
      }
      // The picture is the question, so the text stays empty. Its one address goes both to
      // `pictures` and to `translation`.
      return {
        text: '',
        pictures: { fileUrl: imgUrl, fileList: [{ fileName: picture.name, fileUrl: imgUrl }] },
        conversationName: `图片翻译：${cutName(picture.name, NAME_LENGTH)}`,
        translation: { type: 'image', content: '', imgUrl, from: pair.current, to: pair.target },
      }
    },
  }))
  const choose = (change: LanguagePair): void => {
    const next = choosePictureLanguage(pair, change)
    // Compares the target the user would have had with the one that came out. With source A and
    // target B, a change to source C would leave B; if the result has another target, the choice
    // was corrected and the user is told.
    if (next.target !== { ...pair, ...change }.target) void popups.message.warning('目前仅支持中文与英日韩的互译')
    setPair(next)
  }
  const take = async (files: File[]): Promise<void> => {
    const { taken, refusals } = judge(files, rules)
    // A picture that can't be measured counts as 0 by 0 and is refused as too small. If no file
    // was taken, `size` is undefined and only the refusals of judge are shown.
    const size = taken[0] && (await getImageWh(taken[0]).catch(() => ({ width: 0, height: 0 })))
    // The shorter side decides: 1000 by 150 is refused, 200 by 200 is just enough.
    if (size && Math.min(size.width, size.height) < SMALLEST) {
      refusals.push('图片像素太小，请选择合适的图片（200px以上）')
    }
    for (const refusal of refusals) void popups.message.error(refusal)
    // A single refusal stops the exchange, so the picture that was there before stays.
    if (refusals.length === 0) queue.replace(taken)
  }
  return (
    <>
      <LanguageChoice
        languages={PICTURE_LANGUAGES}
        pair={pair}
        placeholder="请选择"
        onChange={choose}
        onSwap={() => setPair({ current: pair.target, target: pair.current })}
      />
      <FileDrop
        queue={queue}
        rules={rules}
        words={['将图片拖到此处或', '\u00A0点击上传\u00A0']}
        wordsAgain={['拖放图片或 ', '点击此处', ' 重新上传图片']}
        tips={['支持jpg/jpeg/png/bmp，单次上传的单文件大小不超过4M', '上传图片像素要求大于200x200']}
        onFiles={(files) => void take(files)}
        renderFile={(picture) =>
          picture.file && (
            <PictureTile
              name={picture.name}
              source={picture.file}
              state={tileStateOf(picture)}
              onRemove={() => queue.remove(picture.id)}
              onRetry={() => queue.retry(picture.id)}
            />
          )
        }
      />
    </>
  )
}
