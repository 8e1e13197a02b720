/*
 * Answers the look-ups behind form fields: three registers served by one loop, the requesting
 * user's own record, and people or units narrowed by company, name or tab. The handlers only read
 * lists that are built when the modules load. Users pass through `userRecord` first, so their
 * entries have the same shape in each of these answers.
 */
import { constructionUnits, personsOf, specialists, userRecord, workers } from './directory'
import { namesOf } from '../meetings/meetings'
import { cities, everybody, type Party } from './people'
import { pageOf, refuse, type Platform } from '../../machinery/platform'

/** The people, companies and regions that forms choose from. */
export default function directory(platform: Platform): void {
  // Each key is a path prefix and `list` the last part of its list route. The spelling counts:
  // `selectUserlist` and `selectUserList` differ in one capital.
  const registers = {
    'system/workerrealname': { list: 'selectUserlist', all: workers },
    'system/specialperson': { list: 'userComList', all: specialists },
    'blade-user': { list: 'selectUserList', all: everybody.map(userRecord) },
  }
  for (const [register, { list, all }] of Object.entries(registers)) {
    platform.on('GET', `${register}/${list}`, ({ fields }) =>
      pageOf(
        all.filter(({ name }) => name.includes(fields.name)),
        fields,
      ),
    )
    // An id that the register does not hold is left out, so the answer can be shorter than the
    // request.
    platform.on('GET', `${register}/listById`, ({ fields, origin }) => personsOf(all, fields.ids, origin))
  }

  platform.on('GET', 'blade-user/myInfo', ({ userId }) => {
    const person = everybody.find(({ id }) => id === userId)
    return person ? userRecord(person) : refuse('用户不存在')
  })

  platform.on('GET', 'blade-user/getWorkManagerList', ({ fields }) =>
    everybody.filter(({ deptId }) => deptId === fields.workerCompany).map(userRecord),
  )

  platform.on('GET', 'blade-system/dept/getSgListPage', ({ fields }) =>
    pageOf(
      constructionUnits.filter(({ deptName }) => deptName.includes(fields.deptName)),
      fields,
    ),
  )

  // Every third region has no class yet.
  platform.on('GET', 'system/city/detail', ({ fields: { id } }) => {
    const place = cities.findIndex((city) => city.id === id)
    // The position in `cities` picks the class: index 1 gives '1', index 3 gives '' again. An
    // unknown id has index -1 and gets an object with no region in it.
    return { ...cities[place], fireRisk: ['', '1', '3'][place % 3] }
  })

  // `tabCur` is an index into this list, so its order is part of the interface: "0" is survey, "3"
  // construction. A number outside it matches nobody.
  const parties: Party[] = ['survey', 'design', 'supervision', 'construction', 'maintenance', 'operator']
  platform.on('GET', 'orvex/videoonline/userListBySelect', ({ fields }) =>
    pageOf(
      everybody
        .filter(({ party }) => party === parties[Number(fields.tabCur)])
        .filter(({ account }) => account.includes(fields.account))
        .map(userRecord),
      fields,
    ),
  )

  platform.on('GET', 'orvex/videoonline/userInfo-list', ({ fields }) => ({
    userNames: namesOf(fields.userIds),
  }))
}
