import { companies } from '../../blocks/persons/people'
import { projects } from '../../blocks/projects/projects'
import { pageOf, refuse, type Platform } from '../../machinery/platform'
import { filmAt } from './film'

/** Every third camera is of the older generation; the last four are no longer bound to their projects. */
export const cameras = projects.slice(0, 16).map(({ id, name, projectCode }, index) => {
  const unitTypeStr = ['塔基', '塔身', '机房'][index % 3]
  return {
    id,
    name,
    projectCode,
    constName: companies[1].name,
    deviceName: `${unitTypeStr}${index + 1}号球机`,
    deviceId: `c7e41b0a9d${String(index + 1).padStart(6, '0')}`,
    deviceVersion: [2, '2', 1][index % 3],
    unitTypeStr,
    assignmentContent: ['基坑开挖与钢筋绑扎', '塔体吊装', '机房设备安装'][index % 3],
    createTime: `2026-04-${String(20 - index).padStart(2, '0')} 08:30:00`,
    unbindTime: index < 12 ? '' : '2026-04-25 17:00:00',
  }
})

/** The camera that the page for trying the player names. */
const sampleCamera = 'sample0000000001'

export default function monitoring(platform: Platform): void {
  const api = 'video-monitor/projectunitdevice/'
  const list = (all: typeof cameras, fields: Record<string, string>) =>
    pageOf(
      all.filter(({ name, projectCode }) => `${name} ${projectCode}`.includes(fields.name ?? '')),
      fields,
    )
  const known = (code: string) =>
    code === sampleCamera || cameras.some(({ deviceId }) => deviceId === code) ? code : refuse('设备不存在')
  const bound = cameras.filter(({ unbindTime }) => !unbindTime)

  platform.on('GET', `${api}live-list`, ({ fields }) => list(bound, fields))
  platform.on('GET', `${api}playback-list`, ({ fields }) => list(cameras, fields))
  platform.on('GET', `${api}getPreviewURLs`, ({ fields, origin }) => {
    known(fields.cameraIndexCode)
    return filmAt(origin)
  })
  platform.on('GET', `${api}getPlaybackURLs`, ({ fields, origin }) => {
    known(fields.cameraIndexCode)
    const seconds = (Date.parse(fields.endTime) - Date.parse(fields.beginTime)) / 1000
    return seconds > 0 ? filmAt(origin, seconds) : refuse('该时间段没有录像')
  })
  platform.on('GET', `${api}operate_point`, ({ fields }) => known(fields.cameraIndexCode) && { code: '0' })
}
