/*
 * Describes the check of the construction crew for siteCheck. The same two people appear in the
 * waiting record, still unjudged, and in the failed one, where a third person has taken the safety
 * officer's place.
 */
import { seededPicture } from '../../../blocks/media/pictures'
import { workers } from '../../../blocks/persons/directory'
import { people } from '../../../blocks/persons/people'
import { siteCheck } from '../checks'

/**
 * Titles are matched by position: the construction manager is "项目经理", the worker "专职安全员".
 * Reordering one list alone would swap their roles.
 */
const constPersonList = [people.constructionManager, people.worker].map(({ name, card, phone }, index) => ({
  ...{ specialName: ['项目经理', '专职安全员'][index], name, card, phone },
  ...{ expirDate: '2027-12-31', accidentTime: '2027-06-30', accidentFlag: 1, qualityFlag: -1, pic: '' },
}))
/**
 * The first of the directory's workers plays the substitute named in `reason`.
 */
const [{ name, card, phone }] = workers

/**
 * The index gives qualityFlag 1 to the manager and 2 to the absent safety officer.
 */
export default siteCheck({
  key: 'ConstpersonReport',
  name: '施工人员检查',
  report: 'constpersonreport',
  project: 5,
  empty: { constPersonList, constOtherPersonList: [] },
  failed: {
    reason: '专职安全员未到场，由他人顶替',
    constPersonList: constPersonList.map((one, index) => ({
      ...one,
      qualityFlag: index + 1,
      pic: seededPicture(index),
    })),
    constOtherPersonList: [
      {
        name,
        card,
        phone,
        accidentFlag: 1,
        insuredAmount: '100',
        accidentTime: '2027-03-31',
        pic: seededPicture(5),
      },
    ],
  },
})
