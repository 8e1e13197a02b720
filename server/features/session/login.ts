/*
 * Logs people in, changes their passwords and names the app version. Login and password change
 * read the same map of passwords, so a new password counts from the next login on. The avatar
 * comes from the state that account.ts writes, with a default picture for those who have chosen
 * none.
 */
import { createHash } from 'node:crypto'
import app from '../../../package.json' with { type: 'json' }
import type { Platform } from '../../machinery/platform'
import { refuse } from '../../machinery/platform'
import { cities, companies, demoPassword, everybody } from '../../blocks/persons/people'
import { avatars } from './account'

/** The platform names the app's own version: on Android another one lets nobody log in. */
export const { version } = app

/** Login, password change and the version that the server names. */
export default function login(platform: Platform): void {
  const passwords = platform.state(passwordsOfPeople)

  platform.onOpen('POST', 'blade-auth/oauth/token', ({ fields, origin }) => {
    const person = everybody.find(({ account }) => account === fields.username)
    // Login sends the MD5 hex of the password, while the map holds the plain text, so the stored
    // one is hashed before comparing. An unknown account and a wrong password get the same answer.
    if (!person || md5(passwords.get(person.id) ?? '') !== fields.password) {
      // Sent as an ordinary JSON body with an error_code, not through refuse.
      return Response.json({ error_code: 400, error_description: '用户名或密码错误' })
    }
    return Response.json({
      access_token: platform.issueToken(person.id),
      token_type: 'bearer',
      user_id: person.id,
      user_name: person.account,
      role_cname: person.roleName,
      role_name: person.roleCode,
      city_name: cities.find(({ id }) => id === person.cityId)?.name,
      company_name: companies.find(({ id }) => id === person.companyId)?.name,
      company_id: person.cityId,
      dept_id: person.deptId,
      avatar: platform.state(avatars).get(person.id) ?? `${origin}/static/avatar.png`,
    })
  })

  platform.on('POST', 'blade-user/update-password', ({ userId, fields }) => {
    // Here the fields are plain text, unlike at login, so they are compared directly. Nothing is
    // stored until both checks have passed.
    if (passwords.get(userId) !== fields.oldPassword) refuse('原密码不正确!')
    if (fields.newPassword !== fields.newPassword1) refuse('请输入正确的确认密码!')
    passwords.set(userId, fields.newPassword)
    return true
  })

  platform.onOpen('GET', 'api/appversion/updateapp', ({ fields, origin }) => ({
    // "2" asks for the camera companion app.
    version: fields.status === '2' ? '3.2.1' : version,
    updateContent: '1.修复已知问题@2.优化弱网环境下的上传',
    showUpdate: '1',
    url: `${origin}/packages/app.apk`,
  }))
}

/**
 * Everybody starts with the same password, kept by person id rather than by account name.
 */
function passwordsOfPeople(): Map<string, string> {
  return new Map(everybody.map(({ id }) => [id, demoPassword]))
}

function md5(text: string): string {
  return createHash('md5').update(text).digest('hex')
}
