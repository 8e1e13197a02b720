import type { Platform } from '../../machinery/platform'
import { storeFile } from './files'

/** Where the app uploads its files, each kind to an endpoint of its own. */
export default function files(platform: Platform): void {
  const endpoints = [
    'put-file',
    'put-img-file',
    'put-flight-img-file',
    'put-videoOnPhone-file',
    'put-card-file-no',
  ]
  for (const endpoint of endpoints) {
    platform.on('POST', `blade-resource/oss/endpoint/${endpoint}`, ({ file, origin }) => {
      if (!file?.size) return Response.json({ success: false, msg: '请选择文件', data: null })
      const data = { link: storeFile(platform, file, origin), originalName: file.name }
      return Response.json({ success: true, msg: '操作成功', data })
    })
  }
}
