/**
 * Without an import or export here, both names are global.
 */
declare const __APP_VERSION__: string
declare const __SETTINGS__: { readonly [setting: `VITE_${string}`]: string }
