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
  isHeld,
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
export { followAddress, restartApp } from './address'
export { setTabBadge } from './tab-bar'
