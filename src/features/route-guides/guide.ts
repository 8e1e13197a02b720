/** How to reach the site of a project. */
export interface Guide {
  projectName?: string
  projectCode?: string
  cityName?: string
  areaName?: string
  createUserName?: string
  arriveDesc?: string
  /** Where the navigation leads, and what the map calls that place. */
  lng?: string | number
  lat?: string | number
  searchKey?: string
}

/** The guide that came in a page's address; a missing or damaged one is empty. */
export function readGuide(text = ''): Guide {
  try {
    return { ...(JSON.parse(text) as Guide) }
  } catch {
    return {}
  }
}

/** The map service's link to the site; there is none without coordinates. */
export function navigationLink(mapRoot: string, { lng, lat, searchKey }: Guide): string | undefined {
  if (!Number(lng) || !Number(lat)) return undefined
  const destination = [lng, lat, searchKey].map((value) => encodeURIComponent(value ?? '')).join(',')
  return `${mapRoot}navigation?to=${destination}&callnative=1`
}
