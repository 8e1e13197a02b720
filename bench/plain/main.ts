/*
 * Mounts the plain page that the app is compared with.
 */
import { createApp } from 'vue'
import Plain from './Plain.vue'

createApp(Plain).mount('#app')
