/*
 * Describes the check of delivered material for siteCheck: the waiting record has no rows, the
 * failed one has two.
 */
import { seededPicture } from '../../../blocks/media/pictures'
import { siteCheck, unit } from '../checks'

/**
 * Every row carries `unit`, whose constId present needs to name the supplier's unit. Pictures are
 * numbered 6 and 7.
 */
export default siteCheck({
  key: 'MaterialReport',
  name: '材料到场检验',
  report: 'materialreport',
  project: 0,
  empty: { materialDetailList: [] },
  failed: {
    materialDetailList: [
      { name: '螺纹钢 HRB400', unitName: '吨', unitNum: '3.2', qualityFlag: 1 },
      { name: '水泥 P.O 42.5', unitName: '袋', unitNum: '160', qualityFlag: 2, reason: '出厂已超过三个月' },
    ].map((row, index) => ({ ...row, ...unit, imgPath: seededPicture(index + 6) })),
  },
})
