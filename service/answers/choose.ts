/*
 * Picks a prepared answer by looking for known words in the question. Each sample is split into
 * its words and its source when the module loads, and the source is parsed into steps only once it
 * is chosen. chooseAnswer falls back on a general text when no word fits, whereas chooseLead and
 * chooseOlderAnswer return undefined, which leaves the decision to their caller.
 */
import aboutLanguages from './older/aboutLanguages.txt'
import aboutMail from './older/aboutMail.txt'
import captcha from './older/captcha.txt'
import citations from './older/citations.txt'
import closed from './older/closed.txt'
import damaged from './older/damaged.txt'
import writtenDocument from './older/document.txt'
import discussedDocument from './older/documentDiscussed.txt'
import hostileDocument from './older/documentHostile.txt'
import longDocument from './older/documentLong.txt'
import oldDocument from './older/documentOld.txt'
import equation from './older/equation.txt'
import film from './older/film.txt'
import foreign from './older/foreign.txt'
import guide from './older/guide.txt'
import habits from './older/habits.txt'
import olderCitations from './older/olderCitations.txt'
import ownFile from './older/ownFile.txt'
import picture from './older/picture.txt'
import plain from './older/plain.txt'
import poem from './older/poem.txt'
import preparation from './older/preparation.txt'
import recognised from './older/recognised.txt'
import remains from './older/remains.txt'
import replaced from './older/replaced.txt'
import research from './older/research.txt'
import slides from './older/slides.txt'
import thoughts from './older/thoughts.txt'
import withdrawn from './older/withdrawn.txt'
import { writeReport } from './report'
import books from './samples/books.txt'
import cat from './samples/cat.txt'
import code from './samples/code.txt'
import comparison from './samples/comparison.txt'
import failure from './samples/failure.txt'
import formulas from './samples/formulas.txt'
import general from './samples/general.txt'
import hostile from './samples/hostile.txt'
import letter from './samples/letter.txt'
import meals from './samples/meals.txt'
import news from './samples/news.txt'
import puzzle from './samples/puzzle.txt'
import refusal from './samples/refusal.txt'
import rest from './samples/rest.txt'
import story from './samples/story.txt'
import study from './samples/study.txt'
import trip from './samples/trip.txt'
import typesetting from './samples/typesetting.txt'
import work from './samples/work.txt'
import { type AnswerStep, readSteps } from './steps'

/** In this order: the first one with a word that occurs in the question answers it. */
const SAMPLES = [
  [failure, hostile, typesetting, refusal],
  [news, trip, code, formulas, comparison],
  [cat, meals, puzzle, story, letter, study, work, rest, books],
]
  .flat()
  .map(readSample)

/** Answered in the older protocol, whichever one is asked for. */
const OLDER_SAMPLES = [
  [plain, replaced, damaged, captcha, foreign, withdrawn],
  [research, thoughts, equation, citations, olderCitations, ownFile, preparation, poem, picture, film],
  [recognised, habits, guide, closed, remains, slides],
  [writtenDocument, oldDocument, longDocument, hostileDocument, discussedDocument],
]
  .flat()
  .map(readSample)

/** The same, but not for agents and plugins, whose own questions hold these words. */
const PLAIN_SAMPLES = [aboutMail, aboutLanguages].map(readSample)

/**
 * The first line lists the words, separated by single spaces: `=== words a b` gives a and b, and
 * the remaining lines are the source. A sample must name at least one word: an empty one occurs in
 * every question, so it would hide all samples behind it.
 */
function readSample(text: string) {
  const [first = '', ...lines] = text.split('\n')
  return { words: first.replace('=== words', '').trim().split(' '), source: lines.join('\n') }
}

const REPORT_WORDS = ['长报告', '研究报告']
/**
 * Leaves out the first line, as readSample does; this text is reached without any words.
 */
const GENERAL = general.slice(general.indexOf('\n') + 1)

/**
 * Looks for plain substrings, with upper and lower case distinct, so a short word also matches
 * inside a longer one.
 */
const hasWord = (question: string, words: string[]) => words.some((word) => question.includes(word))
const findSample = (question: string) => SAMPLES.find(({ words }) => hasWord(question, words))

/**
 * False means that chooseAnswer would give the general text.
 */
export const hasSample = (question: string) => hasWord(question, REPORT_WORDS) || findSample(question) !== undefined

/** The same question always gets the same answer. */
export function chooseAnswer(question: string): AnswerStep[] {
  // Checked before the samples, so a report wins even if the question also holds one of their
  // words.
  if (hasWord(question, REPORT_WORDS)) return writeReport()
  const sample = findSample(question)
  return sample ? readSteps(sample.source) : answerGenerally(question)
}

/** What leads from a plain conversation to a plugin. */
export function chooseLead(question: string, origin: string): AnswerStep[] | undefined {
  // Version 0 is asked for each time, so a lead doesn't change when the question is repeated.
  const sample = PLAIN_SAMPLES.find(({ words }) => hasWord(question, words))
  return sample && readVersion(sample.source, 0, origin)
}

/**
 * `version` counts how often the question was answered before; samples may hold several versions. Their own addresses
 * begin with `origin`.
 */
export function chooseOlderAnswer(question: string, version: number, origin: string): AnswerStep[] | undefined {
  // The order of OLDER_SAMPLES decides when the words of several occur.
  const sample = OLDER_SAMPLES.find(({ words }) => words.some((word) => question.includes(word)))
  return sample && readVersion(sample.source, version, origin)
}

/** One of several answers that a text holds, each in its turn. */
export function readVersion(source: string, version: number, origin: string): AnswerStep[] {
  // The count wraps around: with three versions, version 4 gives the one at index 1. A source
  // without the marker is a single version. The marker belongs between versions; at the very start
  // it would make an empty first one.
  const versions = source.split('=== version\n')
  return readSteps((versions[version % versions.length] ?? '').replaceAll('{origin}', origin))
}

function answerGenerally(question: string): AnswerStep[] {
  // White space is collapsed before the cut at 60 characters, so line breaks don't use up the
  // length; a blank question gets a placeholder.
  const asked = question.replace(/\s+/g, ' ').trim().slice(0, 60) || '（没有文字）'
  // The question goes in after readSteps, so nothing in it is read as part of the sample. The
  // replacement is a function because `$&` and the like in a plain string would be expanded. Only
  // the first `{question}` of each text step is filled.
  return readSteps(GENERAL).map((step) =>
    step.kind === 'text' ? { ...step, text: step.text.replace('{question}', () => asked) } : step,
  )
}
