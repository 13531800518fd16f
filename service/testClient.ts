/*
 * Starts a local service for tests and adds helpers that call it as a signed-in user. Requests go
 * through send, which brings the session cookie; data builds on it and unwraps the envelope, and
 * form makes the body for calls that take fields. Whoever starts a service has to stop it.
 */
import type { ApiEnvelope } from '../shared/service/envelope'
import { type LocalService, startLocalService } from '../tests/localService'

export interface TestClient extends LocalService {
  send: (path: string, body?: FormData | object, method?: string) => Promise<Response>
  data: <T>(path: string, body?: FormData | object) => Promise<T>
  form: (fields: Record<string, string>) => FormData
}

/** A service of its own with somebody signed in, answering as fast as it can; a folder keeps what it remembers. */
export async function startService(folder?: string): Promise<TestClient> {
  const service = await startLocalService(folder)
  await service.control.setSpeed(500)
  const session = await service.control.signIn('13912345678')
  const cookie = `ssoSessionId=${session.ssoSessionId};account_id=${session.account_id}`
  // A body makes it a POST unless a method is given; even `{}` counts as one. For FormData no
  // content type is set, because fetch has to write the boundary into it.
  const send: TestClient['send'] = (path, body, method = body ? 'POST' : 'GET') =>
    fetch(`${service.origin}/${path}`, {
      method,
      headers: { cookie, ...(body && !(body instanceof FormData) && { 'Content-Type': 'application/json' }) },
      ...(body && { body: body instanceof FormData ? body : JSON.stringify(body) }),
    })
  return {
    ...service,
    send,
    // Neither status nor code is looked at, so a test about a refusal should use send.
    data: async <T>(path: string, body?: FormData | object) =>
      ((await (await send(path, body)).json()) as ApiEnvelope<T>).data as T,
    form: (fields) => {
      const form = new FormData()
      for (const [name, value] of Object.entries(fields)) form.append(name, value)
      return form
    },
  }
}
