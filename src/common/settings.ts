/** What the app was built with; `.env` says what each setting is for, and the build has checked its form. */
const env = __SETTINGS__

/** The API root as a whole address; every path of the platform is appended to it. */
export const baseIp = new URL(env.VITE_API_ROOT, location.href).href

/** The server's root address: the API root without its "api/". */
export const androidAPKIp = baseIp.replace(/api\/$/, '')

/** Android package of the sibling construction app. */
export const orvexAPP = new URL(env.VITE_SIBLING_PACKAGE, location.href).href

/** Android package ids of the apps beside this one. */
export const siblingAppId = env.VITE_SIBLING_APP_ID
export const cameraAppId = env.VITE_CAMERA_APP_ID

/** How an iPhone starts the camera companion app, and where it gets it. */
export const cameraAppScheme = env.VITE_CAMERA_APP_SCHEME
export const cameraAppStore = env.VITE_CAMERA_APP_STORE

export const mapNavigation = env.VITE_MAP_NAVIGATION

export const clientCredentials = env.VITE_CLIENT_CREDENTIALS
export const provinceId = env.VITE_PROVINCE_ID
export const constructionParentId = env.VITE_CONSTRUCTION_PARENT_ID
export const constructionCompanyId = env.VITE_CONSTRUCTION_COMPANY_ID
export const failureTypesId = env.VITE_FAILURE_TYPES_ID
export const ipAddress = env.VITE_IP_ADDRESS
export const initialPassword = env.VITE_INITIAL_PASSWORD
export const mapService = env.VITE_MAP_SERVICE

export const roomService = {
  server: new URL(env.VITE_ROOM_SERVER, location.href).href,
  iceServers: JSON.parse(env.VITE_ICE_SERVERS) as RTCIceServer[],
}

export const operatorName = env.VITE_OPERATOR_NAME
export const webAddress = env.VITE_WEB_ADDRESS
/** Account names begin with the initials of the party and of the city. */
export const operatorInitials = env.VITE_OPERATOR_INITIALS
export const provinceInitials = env.VITE_PROVINCE_INITIALS
export const cityExamples = env.VITE_CITY_EXAMPLES
