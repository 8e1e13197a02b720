import { getSecret, removeSecret, setSecret } from '@/platform/secure-store'
import { getStorage } from '@/platform/storage'

/**
 * The password of the last login, for the login page and for work without a connection. Its user stands beside it: when
 * the phone ends the app, the storage may lose its last seconds, and with them who that was.
 */
const secret = 'passwd'

export const rememberPassword = (username: string, password: string) =>
  setSecret(secret, `${password}\n${username}`)

export const forgetPassword = () => removeSecret(secret)

export async function rememberedPassword(): Promise<string> {
  const known = getStorage('username')
  // Earlier versions kept no name.
  const [password, username = known] = (await getSecret(secret)).split('\n')
  return username === known ? password : ''
}
