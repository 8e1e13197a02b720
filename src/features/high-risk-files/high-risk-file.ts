export const api = 'scene/dangerfile/'

/** The record that a kind of high-risk work was inspected on a project. Its document comes from the platform. */
export interface HighRiskFile {
  id?: string
  projectId?: string
  projectName?: string
  dangermenuId?: string
  dangerMenuName?: string
  checkTime?: string
  imgPath?: string
  fileName?: string
  filePath?: string
}

export const photoLimit = 8

declare module '@/platform/storage' {
  interface Stored {
    /** The record that the page about to open shows. */
    DANGER_FILE_TEMP_ID: string
    /** The chosen category. */
    DANGER_MENU_ID: string
    DANGER_MENU_NAME: string
  }
}
