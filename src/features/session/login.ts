import { login as requestLogin, opensSession } from '@/common/helper'
import { forgetPassword, rememberedPassword, rememberPassword } from '@/common/remembered-password'
import { claimWindow, isWindowOf, type LoginAnswer } from '@/common/session'
import { isStrongPassword } from '@/common/util'
import { launch } from '@/platform/launch'
import { closeOverlay, navigateTo, redirectTo, topPage } from '@/platform/pages'
import { getStorage, setStorage } from '@/platform/storage'
import { forgetLastUser } from './leftovers'

export interface Credentials {
  username: string
  password: string
  /** Verification code; only another app hands one over. */
  code: string
  isUserCode: string
}

/** The versions that must agree before a login; both are empty until the server has named its own. */
export interface Versions {
  server: string
  local: string
}

/** What is wrong with the typed credentials, or undefined when they may be sent. */
export function loginProblem({ username, password }: Credentials, versions: Versions): string | undefined {
  if (!username) return '请输入用户名'
  if (!password) return '请输入密码'
  if (!isStrongPassword(password)) {
    return '您的密码复杂度太低,请输入包含大小写字母和数字、特殊符号[@.$#_-!*&%=;?]的组合，至少有8位数'
  }
  if (versions.server !== versions.local) {
    return `最新版本APP(${versions.server}),当前手机版本为(${versions.local}),请更新后版本后登录。`
  }
  return undefined
}

/** Fetched while the user types. */
export const loadDigest = () => import('js-md5')

/**
 * Logs in at the platform and keeps the session. `meanwhile` runs while the password is written, and hears whether the
 * user of this window has come back.
 */
export async function logIn<T>(
  credentials: Credentials,
  meanwhile: (returned: boolean) => Promise<T>,
): Promise<T> {
  const { username, password } = credentials
  const answer = await requestLogin(await loginRequest(credentials), true)
  const returned = isWindowOf(answer.user_id)
  if (getStorage('user_id') !== answer.user_id) {
    forgetLastUser()
    // On a full phone the new one may not find the room to take its place.
    await forgetPassword()
  }
  keepSession(answer)
  claimWindow()
  setStorage('username', username)
  const [outcome] = await Promise.all([meanwhile(returned), rememberPassword(username, password)])
  return outcome
}

async function loginRequest({ username, password, code, isUserCode }: Credentials) {
  const { md5 } = await loadDigest()
  return {
    isUserCode,
    username,
    password: md5(password),
    grant_type: 'password',
    scope: 'all',
    captcha: code,
  }
}

/** Whether this is the password of the user who is logged in. */
export const isOwnPassword = async (password: string) =>
  opensSession(await loginRequest({ username: getStorage('username'), password, code: '', isUserCode: '1' }))

/** Logs in without a connection, with the credentials of the last login that the platform accepted. */
export async function logInOffline(username: string, password: string): Promise<boolean> {
  const known = username === getStorage('username') && password === (await rememberedPassword())
  if (!known) return false
  setStorage('offState', true)
  claimWindow()
  return true
}

function keepSession(answer: LoginAnswer): void {
  // First, so that no other window takes the new token for its own user's.
  setStorage('user_id', answer.user_id)
  setStorage('access_token', answer.access_token)
  setStorage('user_name', answer.user_name)
  setStorage('role_name', answer.role_cname)
  setStorage('role_yname', answer.role_name)
  setStorage('city_name', answer.city_name)
  setStorage('company_name', answer.company_name)
  setStorage('company_id', answer.company_id)
  setStorage('dept_id', answer.dept_id)
  setStorage('avatar', answer.avatar)
  setStorage('offState', false)
}

/** Reads what another app handed over at the start; a text that is no JSON object counts as nothing. */
export function readHandOver(text: string): Credentials | undefined {
  try {
    const given = JSON.parse(text) as Partial<Record<keyof Credentials, unknown>> | null
    if (!given || typeof given !== 'object') return undefined
    const textOf = (value: unknown) => String(value ?? '')
    return {
      username: textOf(given.username),
      password: textOf(given.password),
      code: textOf(given.code),
      isUserCode: textOf(given.isUserCode),
    }
  } catch {
    return undefined
  }
}

/** A login that is handed to the running app opens the login page over what is being worked on, as an ended session does. */
export function takeHandOver(text: string): void {
  if (!readHandOver(text)) return
  launch.arguments = text
  closeOverlay()
  const page = 'pages/login/login'
  if (topPage.value?.route === page) redirectTo(page)
  else navigateTo(page)
}
