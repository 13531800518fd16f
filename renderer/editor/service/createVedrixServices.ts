/*
 * Builds the API clients and text services that document and assistant share, and keeps the
 * records in a map of the module, so that equal options find the same one. `createVedrixServices`
 * finds or builds a record and, when an editor is given, ties a bridge to it. The clients exist at
 * once, while a text service waits until its getter is first read. `destroyServices` takes the
 * record out of the map and clears up what was built.
 */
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

/** What few editors ever need. */
interface TextServices {
  chatService: ChatService
  rewriteService: RewriteService
  completionService: CompletionService
  streamingService: StreamingService
  editorService: EditorService
}

export type EditorServices = ReturnType<typeof buildServices> & { aiEditorBridge?: AIEditorBridge }

/** The clients, and the text services, each of which is built when it is first read. */
function buildServices(config: ApiServiceConfig) {
  const apiFactory = createApiServiceFactory(config)
  const chatApiService = apiFactory.getChatService()
  const attachmentApiService = apiFactory.getAttachmentService()
  // The text services built so far. `destroyServices` looks here, because reading a getter would
  // build the very service it is about to end.
  const inUse: Partial<TextServices> = {}
  return {
    apiFactory,
    chatApiService,
    attachmentApiService,
    inUse,
    get chatService() {
      return (inUse.chatService ??= new ChatService(chatApiService, attachmentApiService))
    },
    get rewriteService() {
      return (inUse.rewriteService ??= new RewriteService(chatApiService))
    },
    get completionService() {
      return (inUse.completionService ??= new CompletionService(chatApiService))
    },
    get streamingService() {
      return (inUse.streamingService ??= new StreamingService())
    },
    get editorService() {
      return (inUse.editorService ??= new EditorService())
    },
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
  // Whether an editor is given is part of the key, so a caller with one and a caller without get
  // separate records for equal options. Another value in `baseParam`, such as a new
  // `ssoSessionId`, leads to a new record as well.
  const key = JSON.stringify([options, Boolean(editor)])
  const services: EditorServices = built.get(key) ?? buildServices(options)
  built.set(key, services)
  // Reading `editorService` builds it if need be. The same editor again keeps its bridge; for
  // another one the old bridge is destroyed before the new one takes its place.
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
  // Searched by the record, as its key isn't known here. A `Map` allows deleting during the loop.
  for (const [key, one] of built) if (one === services) built.delete(key)
  services.aiEditorBridge?.destroy()
  const { editorService, completionService, rewriteService } = services.inUse
  editorService?.destroy()
  completionService?.clearCache()
  rewriteService?.clearHistory()
}
