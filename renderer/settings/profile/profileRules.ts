/*
 * Converts between the service's profile record and the values of the form, and judges nicknames
 * and picture files. `valuesOf` fills the form, and `bodyOf` turns its values back into the fields
 * of an upload. The two fault functions return a message to show, or undefined when nothing is
 * wrong.
 */
import dayjs, { type Dayjs } from 'dayjs'
import type { ProfileRecord } from '../../../shared/service/account'
import { extensionOf } from '../../shell/utilities/fileKinds'

/** What the form holds: unset fields are missing. */
export interface ProfileValues {
  nickname?: string
  birthday?: Dayjs
  location?: string[]
  [field: string]: unknown
}

/** A new picture for the profile: a file, or the address of one that the service offers. */
export interface Picture {
  source: File | string
  /** What an image shows. */
  address: string
}

const DATE = 'YYYY-MM-DD'
const PICTURE_ENDINGS = ['png', 'jpeg', 'jpg', 'bmp', 'webp']
const MOST_BYTES = 5 * 1_048_576

/**
 * Without the avatar here, a body built from these values carries a picture only when a new one is
 * passed to `bodyOf`. A location of '340000,341000' becomes ['340000', '341000'].
 */
export function valuesOf({ avatar: _avatar, ...record }: ProfileRecord): ProfileValues {
  const { birthday, location, ...others } = Object.fromEntries(
    Object.entries(record).filter(([, value]) => value !== ''),
  ) as ProfileRecord
  return {
    ...others,
    ...(birthday && { birthday: dayjs(birthday) }),
    ...(location && { location: location.split(',') }),
  } as ProfileValues
}

export function bodyOf(values: ProfileValues, picture?: Picture['source']): Record<string, string | File> {
  const { birthday, location, ...others } = values
  // Falsy values turn into '', so a cleared field is not sent as the text 'undefined'.
  const fields = Object.entries(others).map(([name, value]) => [name, value ? String(value as string) : ''])
  return {
    ...(Object.fromEntries(fields) as Record<string, string>),
    birthday: birthday?.format(DATE) ?? '',
    location: location?.join(',') ?? '',
    ...(picture && { [picture instanceof File ? 'avatar' : 'avatarUrl']: picture }),
  }
}

export function faultOfNickname(name = ''): string | undefined {
  if (!name) return '该字段是必填项'
  if (!/^[\u4E00-\u9FA5A-Za-z\d]+$/.test(name)) return '只支持中英文和数字'
  return name.length > 11 ? '最大长度为11' : undefined
}

/**
 * The first fault wins: a GIF of 6 MB is told about its size, not its format.
 */
export function faultOfPicture({ name, size }: Pick<File, 'name' | 'size'>): string | undefined {
  if (!name.includes('.')) return '文件名无法解析后缀名'
  if (size > MOST_BYTES) return '文件大小超过5MB，请选择大小不超过5MB的图片'
  const isPicture = PICTURE_ENDINGS.includes(extensionOf(name))
  return isPicture ? undefined : '仅支持PNG、JPG、JPEG、BMP和WEBP格式的图片'
}
