import { editor } from '../../../shared/service/editor'
import { BaseApiService } from './BaseApiService'

/** Sizes and styles for pictures to be drawn. */
export class ImageDictsApiService extends BaseApiService {
  getImageDicts(type?: 'size' | 'style') {
    return this.call(editor.imageDicts, { query: { type } })
  }
}
