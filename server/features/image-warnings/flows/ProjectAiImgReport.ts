/*
 * Defines the process in which a handler answers an AI warning in a single step, with 26 seeds
 * that all go to the area manager.
 */
import { people } from '../../../blocks/persons/people'
import { samplePicture } from '../../../blocks/media/pictures'
import { flow } from '../../../machinery/workflow'

/** Warnings come in all over the city: the area manager has the fullest inbox. */
export default flow({
  key: 'ProjectAiImgReport',
  name: 'AI智能预警',
  category: 'flow_11',
  categoryName: 'AI智能预警',
  steps: { answer: { name: '处理AI预警', who: 'handler' } },
  detail: 'blade-desk/process/projectaiimgreport/detail',
  // Gives the same links in three shapes. Seed 3 has pictures '3,4' and shows two links; seed 4
  // has only '4' and shows one.
  present: ({ pictures = '' }, origin) => {
    const links = pictures.split(',').map((number) => samplePicture(origin, number))
    return { imagePath: links.join(','), imgList: links.map((imagePath) => ({ imagePath })), imgs: links }
  },
  seeds: Array.from({ length: 26 }, (_, index) => ({
    by: people.safetySpecialist,
    project: index * 2,
    record: {
      errorType: (index % 4) + 1,
      pictures: index % 3 ? `${index}` : `${index},${index + 1}`,
      dealOpinion: '',
      comment: '',
      handler: people.areaManager.id,
    },
  })),
})
