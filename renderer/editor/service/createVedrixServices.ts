import { ChatApiService } from '../chat/ChatApiService'
import type { EditorBaseParam } from '../records'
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

export type EditorServices = ReturnType<typeof buildServices>

function buildServices(config: ApiServiceConfig) {
  const apiFactory = createApiServiceFactory(config)
  return {
    apiFactory,
    chatApiService: apiFactory.getChatService(),
    attachmentApiService: apiFactory.getAttachmentService(),
  }
}

const built = new Map<string, EditorServices>()

/** What document and assistant share. The same conversation always gets the same record. */
export function createVedrixServices(options: { businessId: number; baseParam: EditorBaseParam }): EditorServices {
  const key = JSON.stringify(options)
  const services = built.get(key) ?? buildServices(options)
  built.set(key, services)
  return services
}
