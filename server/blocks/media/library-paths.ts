/*
 * Keeps a searchable list of captured photos and videos, and serves the sample files behind the
 * seeded ones. The list is platform state that mediaLibrary fills; a save puts its entry at the
 * front, and a page request filters the list and cuts one page from it. Seeded entries point at
 * the open routes registered here, which answer with a video or a drawn SVG.
 */
import { readFile } from 'node:fs/promises'
import { pageOf, type Platform } from '../../machinery/platform'
import { projects } from '../projects/projects'
import { answerInPieces } from './files'

/** A photo or video of the media library. */
export interface LibraryMedia {
  id: string
  name: string
  title: string
  projectId: string
  projectName: string
  latitude: string
  longitude: string
  /** The file's link; the seeded ones begin with "/". */
  path: string
  collectTime: string
  createTime: string
  /** "1" is a photo, "2" a video. */
  type: string
  timeType: string
  /** "2" belongs to an unannounced inspection. */
  flightType: string
}

/** The media library: what was captured on the sites, for forms to choose from. */
export default function media(platform: Platform): void {
  const library = platform.state(mediaLibrary)

  platform.on('POST', 'scene/media/save', ({ body }) => {
    const sent = body as LibraryMedia
    const id = platform.newId()
    const name = `${sent.type === '1' ? '照片' : '视频'}${id.slice(-6)}`
    // What follows the spread wins over what was sent, so a saved entry is never one of an
    // inspection. An id that ends in 470017 makes a photo "照片470017".
    library.unshift({ ...sent, id, name, createTime: sent.collectTime, flightType: '1' })
    return true
  })

  platform.on('GET', 'scene/media/page', ({ fields, origin }) => {
    const { type, title = '', projectId, projectName = '', flightType } = fields
    // The type must match exactly, so a request without it finds none of the seeded media. Titles
    // and project names match in part, and an absent filter lets everything through.
    const found = library.filter(
      (media) =>
        media.type === type &&
        media.title.includes(title) &&
        media.projectName.includes(projectName) &&
        (!projectId || media.projectId === projectId) &&
        (!flightType || media.flightType === flightType),
    )
    const { records, total } = pageOf(found, fields)
    // Completes copies, so the stored paths stay without an origin and each caller gets links at
    // the address it asked.
    return {
      records: records.map((media) => ({
        ...media,
        path: media.path.startsWith('/') ? origin + media.path : media.path,
      })),
      total,
    }
  })

  platform.onOpen('GET', 'media/sample.mp4', async ({ headers }) => {
    const video = await readFile(new URL('./samples/site.mp4', import.meta.url))
    // A request for "bytes=0-1" gets two bytes and status 206, though the whole file is read each
    // time.
    return answerInPieces(new Blob([new Uint8Array(video)]), headers, { 'content-type': 'video/mp4' })
  })
  // The index in these addresses is the one mediaLibrary writes into its paths, so both must go
  // through the same list of titles.
  for (const [index, title] of sampleTitles.entries()) {
    platform.onOpen('GET', `media/sample${index}.svg`, () => {
      return new Response(drawing(title, index), { headers: { 'content-type': 'image/svg+xml' } })
    })
  }
}

const sampleTitles = ['基坑开挖', '钢筋绑扎', '塔身吊装', '接地电阻测量', '机柜安装', '现场交底']

/** Six photos and two videos for each of the first projects, of which the last two photos are of an inspection. */
export function mediaLibrary(platform: Platform): LibraryMedia[] {
  // Twelve projects give 96 entries, fewer if there are fewer projects.
  return projects.slice(0, 12).flatMap((project) => {
    const about = {
      projectId: project.id,
      projectName: project.name,
      latitude: project.latitude,
      longitude: project.longitude,
      timeType: '2',
    }
    // The index is also the last digit of the day and the minute: more than ten titles would give
    // malformed dates such as "2026-04-210".
    const photos = sampleTitles.map((title, index) => ({
      ...about,
      id: platform.newId(),
      name: `照片${index + 1}`,
      title,
      path: `/api/media/sample${index}.svg?${project.projectCode}`,
      collectTime: `2026-04-2${index} 09:3${index}:00`,
      createTime: `2026-04-2${index} 17:05:00`,
      type: '1',
      flightType: index < 4 ? '1' : '2',
    }))
    const videos = ['现场全景', '基础浇筑过程'].map((title, index) => ({
      ...about,
      id: platform.newId(),
      name: `视频${index + 1}`,
      title,
      path: `/api/media/sample.mp4?${project.projectCode}-${index}`,
      collectTime: `2026-04-2${index} 10:1${index}:00`,
      createTime: `2026-04-2${index} 17:20:00`,
      type: '2',
      flightType: '1',
    }))
    return [...photos, ...videos]
  })
}

/** A mast in the landscape, in place of a photo. */
function drawing(title: string, index: number): string {
  const sky = ['#bcd7ea', '#d9e3ec', '#f0dcc0'][index % 3]
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 400 300">
    <path fill="${sky}" d="M0 0h400v300H0z"/><path fill="#7f9a63" d="M0 220q120-40 220-10t180-20v110H0z"/>
    <path fill="none" stroke="#55606e" stroke-width="5" d="M170 225 200 40l30 185M178 170h44M186 120h28M192 80h16"/>
    <text x="200" y="280" text-anchor="middle" font-size="28" fill="#fff">${title}</text></svg>`
}
