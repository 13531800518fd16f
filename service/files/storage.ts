/*
 * Signs addresses of stored files, takes in uploads and serves the objects again. For an ordinary
 * upload the page first fetches a signature, then posts the bytes with it, and `store` computes
 * the same values anew to compare them. Objects of tasks use addresses that already carry a
 * signature for one purpose.
 */
import { createHmac, randomBytes } from 'node:crypto'
import { type UploadSignature, uploadSignatures } from '../../shared/service/files'
import type { Call } from '../http/Call'
import { Refusal } from '../http/refusal'
import { answers, type Route } from '../http/routes'
import { sendFile } from '../http/sendFile'
import { keptMap } from '../keeping/kept'
import { findObject, keepObject } from './objects'
import { extensionOf } from './types'

/** Addresses of stored files bear its signature. */
const keys = keptMap<'storage', string>('keys')

/**
 * The key is drawn at first use and kept, because a new one would invalidate the addresses already
 * handed out. Line breaks between the parts keep ('ab', 'c') and ('a', 'bc') from giving the same
 * signature.
 */
function sign(...parts: string[]): string {
  const key = keys.get('storage') ?? randomBytes(32).toString('hex')
  keys.set('storage', key)
  return createHmac('sha256', key).update(parts.join('\n')).digest('hex')
}

const NAME = /^[\w.-]+$/

/** Where an object lies. The store's names hold no comma: pages join addresses with it. */
export const addressOf = (origin: string, name: string) => `${origin}/storage/${name}`

/** Files of tasks are read and written only at addresses made for it. */
export const signedAddress = (origin: string, name: string, purpose: 'read' | 'write' = 'read') =>
  `${addressOf(origin, name)}?signature=${sign(name, purpose)}`

const isOfTask = (name: string) => name.startsWith('task-')

/**
 * The purpose is part of what is signed, so an address made for reading doesn't allow writing.
 */
const isSignedFor = (call: Call, purpose: string) => call.text('signature') === sign(call.text('name'), purpose)

/**
 * Two signatures build on each other: the first covers name and date, the second covers the first
 * and the host. `store` searches for the exact text `signature="…"`, so a change of format here
 * must be made there too.
 */
function signatureFor(call: Call, name: string): UploadSignature {
  call.requireAccount()
  if (!NAME.test(name)) throw new Refusal('文件名不正确')
  const date = new Date().toUTCString()
  const signature = sign(name, date)
  return {
    authorization: `algorithm="hmac-sha256", headers="host date", signature="${sign(signature, call.url.host)}"`,
    date,
    url: `${addressOf(call.origin, name)}?signature=${signature}`,
    host: call.url.host,
    digest: '',
  }
}

async function store(call: Call) {
  const name = call.text('name')
  const signature = call.text('signature')
  const authorization = call.request.headers.authorization ?? ''
  const isSigned =
    signature === sign(name, call.text('date')) &&
    authorization.includes(`signature="${sign(signature, call.text('host'))}"`) &&
    // the copy stands in the address as it is, and there a "+" means a blank
    call.text('authorization').replaceAll(' ', '+') === Buffer.from(authorization).toString('base64')
  // Must come before `keepObject`, which would replace an object of the same name.
  if (!isSigned) return void call.response.writeHead(403).end()
  await keepObject(name, call.request)
  return { link: addressOf(call.origin, name) }
}

export const storageRoutes: Route[] = [
  answers(uploadSignatures.sign, (call) => signatureFor(call, call.text('fileName'))),
  answers(uploadSignatures.signPicture, (call) => {
    const picture = call.fields.file?.at(-1)
    if (!(picture instanceof File)) throw new Refusal('请选择图片文件')
    // The time serves as the name, since the picture's own may hold characters that `NAME`
    // refuses.
    return signatureFor(call, `${Date.now()}.${extensionOf(picture.name)}`)
  }),
  { method: 'POST', path: 'storage/:name', takesBytes: true, answer: store },
  {
    method: 'PUT',
    path: 'storage/:name',
    takesBytes: true,
    answer: async (call) => {
      if (!isSignedFor(call, 'write')) return void call.response.writeHead(403).end()
      await keepObject(call.text('name'), call.request)
    },
  },
  {
    method: 'GET',
    path: 'storage/:name',
    answer: (call) => {
      if (isOfTask(call.text('name')) && !isSignedFor(call, 'read')) return void call.response.writeHead(403).end()
      const object = findObject(call.text('name'))
      if (!object) return void call.response.writeHead(404).end()
      sendFile(call, object)
    },
  },
]
