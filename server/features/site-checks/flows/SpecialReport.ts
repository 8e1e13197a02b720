/*
 * Describes the check of specialist workers for siteCheck, with an empty list to start from and
 * three rows once it has failed.
 */
import { seededPicture } from '../../../blocks/media/pictures'
import { specialists } from '../../../blocks/persons/directory'
import { siteCheck, unit } from '../checks'

/**
 * The index ties each trade to a person: userType runs from '1' to '3', and index 2, the welder,
 * alone gets qualityFlag 2 and a remark. The directory must hold at least three specialists.
 */
export default siteCheck({
  key: 'SpecialReport',
  name: '现场作业人员-特种人员检查',
  report: 'specialreport',
  project: 5,
  empty: { specialDetailList: [] },
  failed: {
    ...{ isSpecial: '1', isHign: '1', isElectrician: '1', isWelder: '1' },
    checkResult: '焊工人证不符，已令其停止作业',
    specialDetailList: ['登高作业人员', '电工', '焊工'].map((userTypeName, index) => ({
      ...unit,
      userType: String(index + 1),
      userTypeName,
      name: specialists[index].name,
      card: specialists[index].card,
      accidentFlag: 1,
      accidentTime: '2027-03-31',
      qualityFlag: index < 2 ? 1 : 2,
      catePath: seededPicture(index),
      personPath: index < 2 ? '' : '证件照片与本人不符',
    })),
  },
})
