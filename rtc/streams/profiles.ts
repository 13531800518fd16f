/*
 * Tables of named sound, camera and screen settings, with one lookup that works on whichever table
 * it is given. The same name can mean different things: "720p" has 20 frames a second for a camera
 * and 5 for a screen.
 */
import type { AudioProfile, VideoProfile } from '../types/media'

export const AUDIO_PROFILES = {
  standard: { sampleRate: 48_000, channelCount: 1, bitrate: 40 },
  high: { sampleRate: 48_000, channelCount: 1, bitrate: 128 },
} satisfies Record<string, AudioProfile>

export const VIDEO_PROFILES = {
  '120p': { width: 160, height: 120, frameRate: 20, bitrate: 200 },
  '180p': { width: 320, height: 180, frameRate: 20, bitrate: 300 },
  '240p': { width: 320, height: 240, frameRate: 20, bitrate: 400 },
  '360p': { width: 640, height: 360, frameRate: 20, bitrate: 600 },
  '480p': { width: 640, height: 480, frameRate: 20, bitrate: 700 },
  '720p': { width: 1280, height: 720, frameRate: 20, bitrate: 1100 },
  '1080p': { width: 1920, height: 1080, frameRate: 20, bitrate: 2000 },
  '1440p': { width: 2560, height: 1440, frameRate: 20, bitrate: 4000 },
  '4K': { width: 3840, height: 2160, frameRate: 20, bitrate: 9000 },
} satisfies Record<string, VideoProfile>

/**
 * Names ending in "_2" keep the size but triple the frames from 5 to 15, at a higher bitrate.
 */
export const SCREEN_PROFILES = {
  '480p': { width: 640, height: 480, frameRate: 5, bitrate: 400 },
  '480p_2': { width: 640, height: 480, frameRate: 15, bitrate: 600 },
  '720p': { width: 1280, height: 720, frameRate: 5, bitrate: 800 },
  '720p_2': { width: 1280, height: 720, frameRate: 15, bitrate: 1000 },
  '1080p': { width: 1920, height: 1080, frameRate: 5, bitrate: 1200 },
  '1080p_2': { width: 1920, height: 1080, frameRate: 15, bitrate: 2000 },
} satisfies Record<string, VideoProfile>

/** A profile may be given whole or by its name; unknown names get the fallback. */
export function findProfile<Profile extends object>(
  table: Record<string, Profile>,
  wanted: string | Profile,
  fallback: Profile,
): Profile {
  // A whole profile comes back as the same object, without a check of its values.
  if (typeof wanted !== 'string') return wanted
  // Looks at the table's own keys only, so a name such as "toString" gets the fallback and not an
  // inherited function.
  return Object.keys(table).includes(wanted) ? table[wanted]! : fallback
}
