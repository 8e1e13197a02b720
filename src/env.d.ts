declare const __APP_VERSION__: string
declare const __SETTINGS__: { readonly [setting: `VITE_${string}`]: string }

declare module 'hls.js/light' {
  export { default } from 'hls.js'
}
