/*
 * Serves the high-risk files: a paged list filtered by file name, a detail with a picture and a
 * PDF, a submit, and the category tree one level at a time. The handlers share one array from the
 * platform's state, first filled by `filed`, so what is submitted turns up in the list and the
 * detail.
 */
import { onePage } from '../../blocks/media/documents'
import { storeFile } from '../../blocks/media/files'
import { samplePicture } from '../../blocks/media/pictures'
import { projectOf, projects } from '../../blocks/projects/projects'
import { pageOf, refuse, type Platform } from '../../machinery/platform'

/** Categories of high-risk work; each digit of an id is a level of the tree. */
const categories = Object.entries({
  1: '基坑工程',
  11: '土方开挖',
  111: '开挖深度超过3米的基坑',
  112: '人工挖孔桩',
  12: '基坑支护与降水',
  2: '起重吊装及安装拆卸工程',
  21: '塔体吊装',
  211: '单件起吊重量10千牛及以上',
  22: '起重机械安装和拆卸',
  3: '拆除工程',
}).map(([id, fullName]) => ({ id, parentId: id.slice(0, -1) || '0', fullName }))

interface HighRiskFile {
  id: string
  projectId: string
  projectName: string
  dangermenuId: string
  dangerMenuName: string
  checkTime: string
  fileName: string
  imgPath?: string
}

/**
 * The day counts down with the index, from 28 for the first project to 17 for the twelfth, so the
 * newest file stands first.
 */
export const filed = (platform: Platform) =>
  projects.slice(0, 12).map(({ id, name }, index): HighRiskFile => {
    // Integer-like keys come out in ascending order, so the ten categories run 1, 2, 3, 11 and so
    // on, and index 10 starts again at 1.
    const category = categories[index % categories.length]
    return {
      id: platform.newId(),
      projectId: id,
      projectName: name,
      dangermenuId: category.id,
      dangerMenuName: category.fullName,
      checkTime: `2026-04-${28 - index}`,
      fileName: documentName(category.fullName),
    }
  })

export default function highRiskFiles(platform: Platform): void {
  const files = platform.state(filed)
  // Holds the entries present at registration by identity; a submitted one is a new object and
  // never counts as seeded.
  const seeded = new Set(files)

  platform.on('GET', 'scene/dangerfile/list', ({ fields }) =>
    pageOf(
      files.filter(({ fileName }) => fileName.includes(fields.fileName ?? '')),
      fields,
    ),
  )
  platform.on('GET', 'scene/dangerfile/detail', ({ fields, origin }) => {
    const file = files.find(({ id }) => id === fields.id) ?? refuse('记录不存在')
    const document = new File([onePage], file.fileName, { type: 'application/pdf' })
    // `filed` sets no picture, so one is derived from the category; a submitted file keeps its
    // own.
    const imgPath = seeded.has(file) ? samplePicture(origin, file.dangermenuId) : file.imgPath
    return { ...file, imgPath, filePath: storeFile(platform, document, origin) }
  })
  platform.on('POST', 'scene/dangerfile/submit', ({ body }) => {
    const file = body as HighRiskFile
    if (!projectOf(file.projectId)) refuse('项目不存在')
    const { fullName } = categories.find(({ id }) => id === file.dangermenuId) ?? refuse('危险性文件不存在')
    // The id and the file name come after the spread, so they replace whatever the body had.
    files.unshift({ ...file, id: platform.newId(), fileName: documentName(fullName) })
    return true
  })
  platform.on('GET', 'scene/dangerfile/getdanlisttreelazy', ({ fields }) =>
    categories.filter(
      ({ parentId, fullName }) => parentId === fields.parentId && fullName.includes(fields.fullName ?? ''),
    ),
  )
}

const documentName = (category: string) => `${category}专项施工方案.pdf`
