import { useRecord, type Loaded } from '@/blocks/records'
import { request } from '@/common/helper'
import { navigateTo } from '@/platform/pages'
import { getStorage, setStorage } from '@/platform/storage'
import { readItems, type FlightRecord } from './record'

declare module '@/platform/storage' {
  interface Stored {
    /** The check of a site that the next page opens. */
    flightSingleId: string
  }
}

/** The check of one site by an inspector who is there. Its status is 1 until it is done, then 2. */
export interface SiteCheck extends FlightRecord {
  projectId?: string
  /** Whether the result has been accepted or appealed against. */
  approvedName?: string
  buildTypeName?: string
  constructionTypeName?: string
  buildSceneName?: string
}

export const api = 'flight/flightsitesingle/'

export const pages = {
  list: 'pages/apps/flight/flightsitesingle/flightsitesingle_list',
  form: 'pages/apps/flight/flightsitesingle/flightsitesingle_edit',
  detail: 'pages/apps/flight/flightsitesingle/flightsitesingle_detail',
  results: 'pages/apps/flight/flightsitesingle/flightsingleapproval_list',
  result: 'pages/apps/flight/flightsitesingle/flightsingleapproval_edit',
  appeal: 'pages/apps/flight/flightexplain/flightsitesingle_explan',
}

export function openSiteCheck(page: string, { id }: SiteCheck): void {
  setStorage('flightSingleId', id)
  navigateTo(page)
}

/** The check that this page was opened for. */
export function useSiteCheck(): Loaded<SiteCheck> {
  const id = getStorage('flightSingleId')
  return useRecord(id, () => requestSiteCheck(id), { prepare })
}

export const requestSiteCheck = (id: string) => request<SiteCheck | null>(`${api}detail`, { id })

function prepare(check: SiteCheck) {
  readItems(check)
  setStorage('projectId', check.projectId ?? '')
}
