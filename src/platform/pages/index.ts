export {
  configurePages,
  navigateBack,
  navigateTo,
  pageStack,
  reLaunch,
  redirectTo,
  returnTo,
  routeOf,
  switchTab,
  topPage,
} from './stack'
export type { Page, Query, Route } from './stack'
export {
  onBackPress,
  onHide,
  onShow,
  pageKey,
  pressBack,
  showAgain,
  stayDuring,
  useLeave,
  usePage,
  useSeen,
} from './page'
export { closeOverlay } from './overlay'
export { followAddress } from './address'
export { setTabBadge } from './tab-bar'
