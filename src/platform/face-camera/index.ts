export { useFaceCamera, type CameraId } from './camera'
export { default as FaceWindow } from './FaceWindow.vue'
