/** What the platform publishes for reading: knowledge articles and notices. */

declare module '@/platform/storage' {
  interface Stored {
    /** The article, and the notice, that its page shows. */
    LEGDEREAD_ID: string
    NOTICEREAD_ID: string
  }
}

export interface ArticleKind {
  listTitle: string
  detailTitle: string
  api: string
  detailPage: string
  /** Under this key the list leaves the id for the detail page. */
  idKey: 'LEGDEREAD_ID' | 'NOTICEREAD_ID'
  /** How the record names its fields. */
  fields: Record<'title' | 'type' | 'content' | 'file', string>
}

/** Fields with the names of their kind, and those that both kinds share. */
export type Article = Record<string, string | null> & {
  id: string
  createUserName: string
  createTime: string
}

export const knowledge: ArticleKind = {
  listTitle: '知识收阅',
  detailTitle: '知识详情',
  api: 'tool/knowledge',
  detailPage: 'pages/my/knowledgeread_detail',
  idKey: 'LEGDEREAD_ID',
  fields: { title: 'knowTitle', type: 'knowTypeName', content: 'knowContent', file: 'knowFile' },
}

export const notices: ArticleKind = {
  listTitle: '通知公告',
  detailTitle: '通知公告',
  api: 'tool/notify',
  detailPage: 'pages/my/notice_detail',
  idKey: 'NOTICEREAD_ID',
  fields: { title: 'noticeTitle', type: 'noticeTypeName', content: 'noticeContent', file: 'noticeFile' },
}
