/*
 * Shares one string between components through a jotai atom.
 */
import { atom } from 'jotai'

export const interviewPluginQuestionAtom = atom('')
