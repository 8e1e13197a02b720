import { launch } from './launch'

/** Heights of the phone's status bar and of the navigation bar that stands below it, in px. */
export const system = { StatusBar: 0, CustomBar: 0 }

/** Height of the navigation bar with the status bar above it. */
export function customBarHeight(platform: string, statusBar: number): number {
  return statusBar + (platform === 'android' ? 50 : 45)
}

export function measureBars(): void {
  system.StatusBar = launch.statusBar ? Number(launch.statusBar) : safeAreaTop()
  system.CustomBar = customBarHeight(launch.platform, system.StatusBar)
  document.documentElement.style.setProperty('--status-bar', `${system.StatusBar}px`)
  document.documentElement.style.setProperty('--custom-bar', `${system.CustomBar}px`)
}

function safeAreaTop(): number {
  const probe = document.createElement('div')
  probe.style.cssText = 'position:fixed;top:0;height:env(safe-area-inset-top)'
  document.body.append(probe)
  const height = probe.offsetHeight
  probe.remove()
  return height
}
