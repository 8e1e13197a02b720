import { same } from '@/common/util'

/** Somebody whose face is checked. The entry goes back whole, with all that the platform has put into it. */
export interface FacePerson {
  uname: string
  card?: string
  /** By this the platform's comparison names the person. */
  ucard?: string
  roleName?: string
  /** 1 verified, 0 not. */
  Aistatus?: number | string
  score?: number | string
}

export const isVerified = (person: FacePerson) => same(person.Aistatus, 1)

export const allVerified = (persons: FacePerson[]) => persons.length > 0 && persons.every(isVerified)

/** Marks whom the answer to a comparison names, "ucard,score"; false when that is nobody of these. */
export function markVerified(persons: FacePerson[], answer: string): boolean {
  const [ucard, score] = answer.split(',')
  const named = ucard ? persons.filter((person) => same(person.ucard, ucard)) : []
  for (const person of named) Object.assign(person, { Aistatus: 1, score })
  return named.length > 0
}

/** The outcome of a check as a sign-in or a meeting keeps it. */
export function faceResultOf(persons: FacePerson[]) {
  return { faceResults: allVerified(persons) ? 1 : 3, faceContent: JSON.stringify(persons) }
}
