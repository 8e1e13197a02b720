/** What the pages leave on which something is chosen, for `useChoice`. */
declare module '@/platform/storage' {
  interface Stored {
    /** The chosen project: the whole row of its list. */
    TEMP_PORJECT: Project
    /** The id and the name of a chosen project, for the page that needs no more. */
    TEMP_PROJECT_ID: string
    TEMP_PROJECT_NAME: string
    TEMP_CONST_UNIT: ConstructionUnit
    /** Ids of chosen people, joined with ",": real-name workers, project managers, special-trade workers. */
    workerId: string
    constId: string
    specialId: string

    /** The kind of meeting whose list is open: the next meeting created is of this kind. */
    type: number | string
  }
}

/** A row of the project lists. */
export interface Project {
  id: string
  name: string
  projectCode?: string
  stationCode?: string
  /** Ids of the city and of the district; their names stand beside them. */
  cityName?: string
  cityNameStr?: string
  areaName?: string
  areaNameStr?: string
  address?: string
  latitude?: string
  longitude?: string
  /** "1" is a new build, "2" a renovation, "3" maintenance. */
  buildType?: string
  buildTypeStr?: string
  constructionType?: string
  constructionTypeStr?: string
  /** "2" when the site lies in forest or grassland. */
  isForestGrassland?: string
  /** The supervision unit, and the user ids of its site supervisor and chief supervisor. */
  supervision?: string
  superScene?: string
  superSceneName?: string
  superChief?: string
  safetyriskType?: string
  safetyriskTypeStr?: string
  repairType?: string
  repairTypeStr?: string
  repairContent?: string
  acceptRequir?: string
  acceptRequirName?: string
}

export interface ConstructionUnit {
  id: string
  deptName: string
}

/** A person in one of the lists of people; each list fills only some of the fields. */
export interface ListedPerson {
  id: string
  name: string
  account?: string
  phone?: string
  roleName?: string
  /** The special trade. */
  personnelTypeName?: string
  provAndCityName?: string
  companyName?: string
  deptName?: string
}
