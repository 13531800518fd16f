import type { Editor } from '@tiptap/core'
import { ChatApiService } from '../chat/ChatApiService'
import type { EditorBaseParam } from '../records'
import { AIEditorBridge } from '../textServices/AIEditorBridge'
import { ChatService } from '../textServices/ChatService'
import { CompletionService } from '../textServices/CompletionService'
import { EditorService } from '../textServices/EditorService'
import { RewriteService } from '../textServices/RewriteService'
import { StreamingService } from '../textServices/StreamingService'
import { ArticleApiService } from './ArticleApiService'
import { AttachmentApiService } from './AttachmentApiService'
import type { ApiServiceConfig } from './BaseApiService'
import { ImageDictsApiService } from './ImageDictsApiService'
import { InstructionApiService } from './InstructionApiService'
import { VersionApiService } from './VersionApiService'

/** The clients of one conversation. */
export function createApiServiceFactory(config: ApiServiceConfig) {
  const [chat, article] = [new ChatApiService(config), new ArticleApiService(config)]
  const [attachment, instruction] = [new AttachmentApiService(config), new InstructionApiService(config)]
  const [version, imageDicts] = [new VersionApiService(config), new ImageDictsApiService(config)]
  return {
    getChatService: () => chat,
    getArticleService: () => article,
    getAttachmentService: () => attachment,
    getInstructionService: () => instruction,
    getVersionService: () => version,
    getImageDictsService: () => imageDicts,
  }
}

export type EditorServices = ReturnType<typeof buildServices> & { aiEditorBridge?: AIEditorBridge }

function buildServices(config: ApiServiceConfig) {
  const apiFactory = createApiServiceFactory(config)
  const chatApiService = apiFactory.getChatService()
  const attachmentApiService = apiFactory.getAttachmentService()
  return {
    apiFactory,
    chatApiService,
    attachmentApiService,
    chatService: new ChatService(chatApiService, attachmentApiService),
    rewriteService: new RewriteService(chatApiService),
    completionService: new CompletionService(chatApiService),
    streamingService: new StreamingService(),
    editorService: new EditorService(),
  }
}

const built = new Map<string, EditorServices>()

interface ServiceOptions {
  businessId: number
  baseParam: EditorBaseParam
  /** Brings the commands that work on its text. */
  editor?: Editor
}

/** What document and assistant share. The same conversation gets the same record, until that is destroyed. */
export function createVedrixServices({ editor, ...options }: ServiceOptions): EditorServices {
  const key = JSON.stringify([options, Boolean(editor)])
  const services: EditorServices = built.get(key) ?? buildServices(options)
  built.set(key, services)
  if (editor && editor !== services.editorService.getEditor()) {
    services.editorService.setEditor(editor)
    services.aiEditorBridge?.destroy()
    services.aiEditorBridge = new AIEditorBridge(services, {
      chatId: options.baseParam.chatId,
      enableStreamingInsert: true,
    })
  }
  return services
}

/** Nobody works on the document any more. What is still being saved or uploaded arrives. */
export function destroyServices(services: EditorServices): void {
  for (const [key, one] of built) if (one === services) built.delete(key)
  services.aiEditorBridge?.destroy()
  services.editorService.destroy()
  services.completionService.clearCache()
  services.rewriteService.clearHistory()
}
