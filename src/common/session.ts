import { getStorage } from '@/platform/storage'

/** What a login leaves in storage, and every page may read. */
declare module '@/platform/storage' {
  interface Stored {
    access_token: string
    user_id: string
    /** The login name. */
    user_name: string
    /** The role as people read it; its code stands in `role_yname`. */
    role_name: string
    role_yname: string
    city_name: string
    company_name: string
    company_id: string
    dept_id: string
    avatar: string
    /** True after a login without a connection. */
    offState: boolean
    /** The user name that the login page remembers. */
    username: string
  }
}

/** Whether the user has logged in without a connection. */
export const isOffline = () => getStorage('offState') === true

/** Under this name the secure store keeps the remembered password. */
export const rememberedPassword = 'passwd'

/** The answer of a successful login request. */
export interface LoginAnswer {
  access_token: string
  user_id: string
  user_name: string
  role_cname: string
  role_name: string
  city_name: string
  company_name: string
  company_id: string
  dept_id: string
  avatar: string
}
