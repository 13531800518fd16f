/*
 * Shows a time as a Chinese date with hours and minutes.
 */
import dayjs from 'dayjs'
import type { ServiceTime } from '../records'

export const formatTime = (time: ServiceTime): string => dayjs(time).format('YYYY年MM月DD日 HH:mm')
