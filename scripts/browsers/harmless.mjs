/** What the oldest browsers lack, and why the app works there all the same. */
export const harmless = {
  /** By our own file or by package. */
  scripts: {
    // These look first whether the phone has it.
    'src/features/session/app-version.ts': ['navigator.userActivation'],
    'src/platform/database.ts': ['navigator.locks'],
    'src/platform/permissions.ts': ['navigator.storage'],
    'src/platform/screen.ts': ['navigator.wakeLock', 'screen.orientation'],
    'src/platform/stream-player/full-screen.ts': ['document.fullscreenElement', 'document.exitFullscreen'],
    'src/platform/stream-player/watching.ts': ['.requestVideoFrameCallback()', '.cancelVideoFrameCallback()'],
    '@vue/runtime-core': ['MathMLElement'],
    '@vue/runtime-dom': ['MathMLElement', 'window.trustedTypes', '.createPolicy()', '.createHTML()'],
    // Only handed on, when somebody calls them on a reactive list.
    '@vue/reactivity': ['.toReversed()', '.toSorted()', '.toSpliced()'],
    // However the encoder fails, the video is kept as it was recorded.
    mediabunny: ['*'],
  },
  styles: [
    // A phone has no use for them.
    'cursor',
    'resize',
    // It only saves work.
    'contain',
    // Without them a page bounces at its end, a title breaks unevenly, and a dark mode may recolour the app.
    'overscroll-behavior',
    'text-wrap',
    'color-scheme: only',
    // New in a flex box only; ours stands in a grid.
    'align-content: start',
    // theme.css stands in for it.
    'overflow-wrap: anywhere',
  ],
}
