import { seededDocument } from '../../blocks/media/pictures'
import { people } from '../../blocks/persons/people'

/** Drawings as a design unit has circulated them. */
export const briefing = {
  reportType: '1',
  content: '35米单管塔，独立基础。基坑开挖后须经地勘单位验槽。',
  uploadDate: '2026-04-21',
  designChiefName: people.designer.name,
  fileReport: seededDocument,
  fileReport1: `${seededDocument},${seededDocument}?sheet=2`,
  fileReport3: seededDocument,
}
