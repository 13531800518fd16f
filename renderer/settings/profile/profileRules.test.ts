/*
 * Checks the rules of the profile form: the way from a service record to form values and back, the
 * two forms in which a picture is sent, and the messages for names and picture files. The tables
 * sit on the limits: 11 characters pass and 12 fail, 5 MB pass and 6 MB fail.
 */
import { expect, test } from 'vitest'
import { bodyOf, faultOfNickname, faultOfPicture, valuesOf } from './profileRules'

test('whatever the service keeps comes back as it was, unset fields as empty texts', () => {
  // The avatar is in the record but not in the expected body, because `valuesOf` drops it.
  const record = { nickname: '小周', avatar: 'a.png', birthday: '1990-02-28', location: '340000,341000', job: '教师' }
  expect(bodyOf(valuesOf(record))).toEqual({
    nickname: '小周',
    birthday: '1990-02-28',
    location: '340000,341000',
    job: '教师',
  })
  expect(bodyOf(valuesOf({ nickname: '小周', location: '' }))).toEqual({
    nickname: '小周',
    birthday: '',
    location: '',
  })
})

test('a picture travels as a file or as an address', () => {
  const file = new File([], 'a.png')
  expect(bodyOf({}, file)).toMatchObject({ avatar: file })
  expect(bodyOf({}, 'https://site.test/a.png')).toEqual({
    birthday: '',
    location: '',
    avatarUrl: 'https://site.test/a.png',
  })
})

test.each([
  ['', '该字段是必填项'],
  ['小 周', '只支持中英文和数字'],
  ['小周🐱', '只支持中英文和数字'],
  ['一二三四五六七八九十12', '最大长度为11'],
  ['一二三四五六七八九十1', undefined],
])('nickname "%s": %s', (name, fault) => expect(faultOfNickname(name)).toBe(fault))

test.each([
  ['photo', 1, '文件名无法解析后缀名'],
  ['photo.png', 6, '文件大小超过5MB，请选择大小不超过5MB的图片'],
  ['photo.gif', 4, '仅支持PNG、JPG、JPEG、BMP和WEBP格式的图片'],
  ['photo.PNG', 5, undefined],
])('picture "%s" of %i MB: %s', (name, megabytes, fault) =>
  expect(faultOfPicture({ name, size: megabytes * 1_048_576 })).toBe(fault),
)
