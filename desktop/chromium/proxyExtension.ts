import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { makeFolder } from '../makeFolder'

/** The key fixes the extension's id, and so its address. It guards nothing. */
const KEY =
  'MIIBIjANBgkqhkiG9w0BAQEFAAOCAQ8AMIIBCgKCAQEAuDXyuIRrprYfzFF+SPiv6BqbetTK7B7c2sAnWYE10s5vWkSZgr6yC04ysi9EhZKjJs/Qyrak/6Z258lzsctu5zOED4YJ45wQwyfptFcsZsowVr/4+ZK7+Flk/WKVq8Dd06dBvoeNwIGFJ59X4Kk1xtJj8p0VPQjyhErM8mHYGkqyl5ocrpHVTK24ALJ41bzCrHlu/bARu0p7AnXq4JB13Asdp25SfRIyNjLJoboqlt5KSrTHczwGyCDSEOF4fOXo3YoRBYOQXFAdaEW2UOr22LTqo90uYoxV3WI8h0OnpQq5wbjQl2KVav/c0OdnTOOOkyxVo+HNN3A99bIVXvIf6wIDAQAB'

/** Chromium's protocol can't change the proxy of a running profile; an extension of our own can. */
export function writeProxyExtension(folder: string): string {
  makeFolder(folder)
  writeFileSync(join(folder, 'proxy.html'), '')
  const manifest = { manifest_version: 3, name: 'proxy', version: '1', key: KEY, permissions: ['proxy'] }
  writeFileSync(join(folder, 'manifest.json'), JSON.stringify(manifest))
  return folder
}
