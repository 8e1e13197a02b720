/** What a safety check asks, by quality level: main control, others, daily management. */
export const itemNames: Record<string, string[]> = {
  1: [
    '特种作业人员持有效证件上岗',
    '登高人员正确佩戴安全帽和双钩安全带',
    '基坑按方案放坡或支护，临边设有防护',
  ],
  2: ['材料分类堆放，下垫上盖', '临时用电做到一机一闸一漏保', '施工区域设置围挡和警示标志'],
  4: ['班前安全交底有记录、有签字', '现场配有急救药品和灭火器'],
}
