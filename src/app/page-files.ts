import type { Component } from 'vue'

/** The way to each page's code. The table is long, so the login page doesn't wait for it. */
export const files = import.meta.glob<Component>(['/src/pages/**/*.vue', '!/src/pages/login/login.vue'], {
  import: 'default',
})
