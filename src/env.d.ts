declare const __APP_VERSION__: string

interface ImportMetaEnv {
  readonly [setting: `VITE_${string}`]: string
}

declare module 'hls.js/light' {
  export { default } from 'hls.js'
}
