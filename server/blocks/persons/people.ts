/** The people of the demo province. Everybody's password is "Demo@2026". */
export const demoPassword = 'Demo@2026'

/**
 * A person takes this from their company, and the tabs of the user selection filter by it, so a
 * new value needs a place there too.
 */
export type Party = 'operator' | 'supervision' | 'construction' | 'design' | 'survey' | 'maintenance'

export interface Person {
  /** 19 digits, as the platform makes them. */
  id: string
  account: string
  name: string
  party: Party
  /**
   * What `candidates` selects by; flows name these codes as plain text, so a renamed code would
   * leave their choices empty without an error.
   */
  roleCode: string
  roleName: string
  cityId: string
  companyId: string
  /**
   * The same id as `companyId` for everybody made here; the look-ups by department compare with
   * this one.
   */
  deptId: string
  phone: string
  card: string
  /**
   * '1' unless the call that makes the person passes something else, as two of them do with '2'.
   */
  isFlight: string
}

export interface City {
  id: string
  name: string
  /**
   * '-1' for a city, otherwise the id of the city that the district belongs to.
   */
  parentId: string
}

export const province = { id: '1458000000000000001', name: '沧屿省分公司' }

/**
 * The order matters. Workers and projects take `cities[index % 3]`, so the first three entries
 * have to be cities, not districts. A project then lies in the first district whose parent is its
 * city, which is why 临湖区 gets none while 松溪县 stands before it. The fire class of a region also
 * follows from its position.
 */
export const cities: City[] = [
  { id: '1458000000000000101', name: '云汀市', parentId: '-1' },
  { id: '1458000000000000102', name: '青岚市', parentId: '-1' },
  { id: '1458000000000000103', name: '望川市', parentId: '-1' },
  { id: '1458000000000000111', name: '松溪县', parentId: '1458000000000000101' },
  { id: '1458000000000000112', name: '临湖区', parentId: '1458000000000000101' },
  { id: '1458000000000000121', name: '石门县', parentId: '1458000000000000102' },
  { id: '1458000000000000131', name: '沙洲县', parentId: '1458000000000000103' },
]

export interface Company {
  id: string
  name: string
  party: Party
}

/**
 * Read by position, here and elsewhere: the line below names all seven in this order, workers
 * belong to `companies[1]`, and projects are supervised by `companies[2]`. Add new companies at
 * the end.
 */
export const companies: Company[] = [
  { id: '1458000000000000201', name: '澜岫云汀市分公司', party: 'operator' },
  { id: '1458000000000000202', name: '云汀恒筑通信工程有限公司', party: 'construction' },
  { id: '1458000000000000203', name: '沧屿明正工程监理有限公司', party: 'supervision' },
  { id: '1458000000000000204', name: '沧屿经纬通信设计院', party: 'design' },
  { id: '1458000000000000205', name: '云汀岩川地质勘察有限公司', party: 'survey' },
  { id: '1458000000000000206', name: '澜岫沧屿省分公司', party: 'operator' },
  { id: '1458000000000000207', name: '沧屿通维代维服务有限公司', party: 'maintenance' },
]

const [operator, construction, supervision, design, survey, provinceCompany, maintenance] = companies

/**
 * Counts the people made so far while the module loads: `people` take 1 to 10 and `colleagues` 11
 * to 18. Somebody inserted in the middle shifts the id and phone of everyone after them.
 */
let count = 0
function person(
  account: string,
  name: string,
  company: Company,
  roleCode: string,
  roleName: string,
  isFlight = '1',
): Person {
  count += 1
  // The first person gets id 1458200000000001001 and phone 13800138001. The sum is done in BigInt
  // because 19 digits are more than a number holds exactly.
  return {
    id: String(1458200000000000000n + BigInt(count) * 1001n),
    account,
    name,
    party: company.party,
    roleCode,
    roleName,
    cityId: cities[0].id,
    companyId: company.id,
    deptId: company.id,
    phone: `1380013${String(8000 + count)}`,
    card: '110105199003078270',
    isFlight,
  }
}

/** Account names: party, city, full name in pinyin. */
export const people = {
  worker: person('sgytchenyu', '陈宇', construction, 'constadmin', '施工管理员'),
  constructionManager: person('sgytzhaogang', '赵刚', construction, 'constmanager', '施工项目经理'),
  supervisor: person('jlytsunmei', '孙梅', supervision, 'superscene', '现场监理'),
  chiefSupervisor: person('jlytzhoutao', '周涛', supervision, 'superchief', '总监理工程师'),
  areaManager: person('lxytlinyue', '林悦', operator, 'areamanager', '区域经理'),
  projectManager: person('lxytwuhao', '吴昊', operator, 'projectmanager', '项目经理', '2'),
  safetySpecialist: person('lxytgaofei', '高飞', operator, 'safequality', '安全质量专员', '2'),
  provinceReviewer: person('lxcyxulan', '徐岚', provinceCompany, 'proquality', '省质量中心'),
  designer: person('sjythejun', '何俊', design, 'designuser', '设计负责人'),
  surveyor: person('dkytmalin', '马林', survey, 'surveyuser', '地勘负责人'),
}

/** Who else works there: people to choose from. */
const colleagues = [
  person('dkytxuning', '徐宁', survey, 'surveyuser', '地勘工程师'),
  person('sjytdingxue', '丁雪', design, 'designuser', '设计工程师'),
  person('jlytfanwei', '范伟', supervision, 'superscene', '现场监理'),
  person('sgytliqiang', '李强', construction, 'workmanager', '施工班组长'),
  person('sgytwanglei', '王磊', construction, 'workmanager', '施工班组长'),
  person('dwytluojie', '罗杰', maintenance, 'maintainuser', '代维主管'),
  person('dwyttangmin', '唐敏', maintenance, 'maintainuser', '代维人员'),
  person('lxytshenjia', '沈佳', operator, 'areamanager', '区域经理'),
]

export const everybody: Person[] = [...Object.values(people), ...colleagues]

/** The people with this role, as a task offers them. */
export const candidates = (...roleCodes: string[]) =>
  everybody.filter(({ roleCode }) => roleCodes.includes(roleCode)).map(({ id, name }) => ({ id, name }))

/**
 * Undefined for a missing or unknown id, so a record in which nobody is chosen yet can be passed
 * without a check.
 */
export const nameOf = (userId?: string) => everybody.find(({ id }) => id === userId)?.name
