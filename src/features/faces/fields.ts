import { own, type Field } from '@/blocks/forms/fields'
import FaceRows from './FaceRows.vue'

/** How the check of each face came out. The `brief` rows leave the roles out. */
export const faceRows = <R>(faces: (record: R) => string | undefined, brief = false): Field<R> =>
  own(FaceRows, '人脸认证', undefined, { faces, brief, when: faces })
