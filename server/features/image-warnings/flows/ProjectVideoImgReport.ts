/*
 * Defines the review of pictures captured by site cameras. The person in `superScene` judges them
 * first, and a `fail` passes the task on to the person in `safeUser`.
 */
import { samplePicture } from '../../../blocks/media/pictures'
import { candidates, people } from '../../../blocks/persons/people'
import { flow } from '../../../machinery/workflow'

/**
 * What a failed review leaves on a record; the seeds that begin at `escalated` need `safeUser`
 * from here, since that step looks up its person there.
 */
const judged = {
  superScene: people.supervisor.id,
  safeUser: people.safetySpecialist.id,
  imgList: [{ result: 1 }, { result: 2 }, { result: 1 }],
  reformOpinion: '第二张图片中作业人员未戴安全帽，请立即整改',
}

export default flow({
  key: 'ProjectVideoImgReport',
  name: '视频监控抓拍',
  category: 'flow_12',
  categoryName: '视频监控抓拍',
  steps: {
    review: { name: '审核抓拍图片', status: 1, who: 'superScene', next: { fail: 'escalated' } },
    escalated: { name: '安全质量专员处理', status: 2, who: 'safeUser' },
  },
  detail: 'blade-desk/process/projectvideoimgreport/detail',
  // Before a judgement there is no `imgList`, so three empty rows stand in and get pictures 11, 12
  // and 13.
  present(record, origin) {
    const rows = (record as { imgList?: object[] }).imgList ?? [{}, {}, {}]
    const imgs = rows.map((_, index) => samplePicture(origin, index + 11))
    return {
      imgs,
      imgList: rows.map((row, index) => ({ ...row, imagePath: imgs[index] })),
      safeUsers: candidates('safequality'),
    }
  },
  seeds: [
    { by: people.projectManager, project: 10, record: { superScene: people.supervisor.id } },
    { by: people.projectManager, project: 15, step: 'escalated', record: judged },
    {
      by: people.projectManager,
      project: 16,
      step: 'escalated',
      record: { ...judged, dealOpinion: '已整改' },
      finished: true,
    },
  ],
})
