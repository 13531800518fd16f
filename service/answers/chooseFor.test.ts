/*
 * Checks that chooseFor counts a file once when the conversation's last topic already holds it and
 * the same address is sent along with the question under a slightly different name.
 */
import { expect, test } from 'vitest'
import { makeConversation, makeTopic } from '../conversations/store'
import { sampleFile } from '../files/samples'
import { chooseFor } from './chooseFor'

test('a file that is known from its upload and sent along again counts once, whatever its name became', () => {
  const conversation = makeConversation('周报')
  const bound = sampleFile('周报终稿.docx', 'http://127.0.0.1')
  conversation.topics = [{ ...makeTopic(), files: [bound] }]
  const steps = chooseFor(conversation, '看一下', [{ fileName: '周报 终稿.docx', fileUrl: bound.fileUrl }])
  expect(JSON.stringify(steps)).toContain('收到 1 个文件')
})
