/** The platform's classifications. Entries count their keys from "1" up; rules of the app rely on their order. */
export interface DictItem {
  id: string
  parentId: string
  dictKey: string
  dictValue: string
}

const texts: Record<string, string[]> = {
  build_mode: ['自建', '共建共享', '利旧改造', '存量改造'],
  simple_type: ['更换天线抱杆', '机房内设备整治', '外电引入整治', '接地与防雷整治'],
  construction_type: ['塔类', '微站', '室分', '大项目', '拓展'],
  fire_risk: ['高火险区域', '中火险区域', '低火险区域'],
  warning_level: ['红色预警', '橙色预警', '黄色预警', '蓝色预警', '无预警'],
  check_methods: ['远程会议视频检查', '现场检查'],
  cause_type: ['天气原因', '现场阻工', '物资未到场', '施工人员调整', '计划填报有误', '其他原因'],
  work_item: [
    '新建塔基',
    '新建塔桅',
    '新建机房及配套',
    '新建外市电',
    '土建改造',
    '塔桅改造',
    '塔桅拆除',
    '配套改造',
    '外市电改造',
    '涉及登高',
    '不涉及登高',
    '高铁(红线内)',
    '地铁',
    '大型室分',
    '塔桅+配套改造',
  ],
  work_item_type: ['地面', '楼面', '架空', '直埋', '管道', '沿墙', '简单', '其他', '澜岫', '室分'],
  type_level: ['一级整治', '二级整治', '三级整治'],
  safetyrisk_type: ['简单作业', '一般作业', '高危作业'],
  repair_type: [
    '塔桅基础整治',
    '塔身防腐与加固',
    '开关电源整治',
    '蓄电池整治',
    '机房整治',
    '空调整治',
    '塔桅拆除',
  ],
  repair_content: ['基础加固', '塔身除锈刷漆', '更换开关电源', '更换蓄电池组', '机房防水', '更换空调'],
  log_type: ['日常巡视', '旁站监理', '平行检验', '竣工预验收'],
  weather: ['晴', '多云', '阴', '小雨', '大雨', '雪', '大风'],
  spectacle: ['基坑开挖', '钢筋绑扎', '混凝土浇筑', '塔体吊装', '外市电引入', '设备安装'],
  special_logtype: ['塔桅螺栓紧固专项', '外市电整治专项', '消防隐患整治专项', '防雷接地整治专项'],
  items_inspection: ['塔基验收', '塔桅验收', '机房验收', '外市电验收'],
  person_type: ['登高作业人员', '电工', '焊工', '起重作业人员'],
  safe_rule_two: ['涉及', '不涉及'],
  safe_rule_three_new: ['安全检查项', '土建施工', '塔桅施工', '外市电施工', '机房配套施工', '文明施工'],
  safe_rule_four: ['地面站', '楼面站'],
  safe_rule_five: ['新建', '改造'],
  safe_role: ['项目经理', '区域经理', '现场监理', '安全质量专员'],
  safe_check_result: ['合格', '不合格', '不涉及'],
}

/** Whose keys don't follow their places: the third entry is the one for simple work, and "3" asks for a mast height. */
const workTypes = [
  ['1', '高处作业'],
  ['3', '人工组立塔桅'],
  ['2', '一般作业'],
  ['4', '起重吊装作业'],
]

/** Failure types of a completion review, and the causes under each. */
const failures: Record<string, string[]> = {
  人员问题: ['到场人员与计划不符', '特种作业人员无证上岗', '未佩戴安全防护用品'],
  视频问题: ['视频模糊无法辨认', '视频内容与检查项不符', '视频非当日拍摄'],
  现场问题: ['未设置安全警示', '施工工艺不符合规范', '作业后现场未清理'],
}

let count = 0
const entry = (dictKey: string, dictValue: string, parentId = '0'): DictItem => {
  count += 1
  return { id: String(1458031823120470000n + BigInt(count) * 17n), parentId, dictKey, dictValue }
}
const numbered = (values: string[], parentId?: string) =>
  values.map((value, place) => entry(String(place + 1), value, parentId))

/** The entry of the platform's organisation under which the failure types stand. */
const failureTypesId = '1458031823120461826'
const failureTypes = numbered(Object.keys(failures), failureTypesId)

export const dictionaries: Record<string, DictItem[]> = {
  ...Object.fromEntries(Object.entries(texts).map(([code, values]) => [code, numbered(values)])),
  work_type: workTypes.map(([key, value]) => entry(key, value)),
  pro_audit_type: [
    ...failureTypes,
    ...failureTypes.flatMap(({ id, dictKey, dictValue }) =>
      failures[dictValue].map((cause, place) => entry(`${dictKey}${place + 1}`, cause, id)),
    ),
  ],
}

/** The text of a key, as the platform adds it to its records. */
export function textOf(code: string, key: unknown): string {
  return dictionaries[code].find(({ dictKey }) => dictKey === String(key))?.dictValue ?? ''
}
