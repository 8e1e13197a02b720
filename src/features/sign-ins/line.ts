import type { Field } from '@/blocks/forms/fields'
import type { Loaded } from '@/blocks/records'
import type { Check } from '@/common/checks'
import type { Lacking } from './checklist'
import type { Company } from './rows'
import type { TapRule } from './rules/taps'
import type { SignIn, SignInRecord } from './sign-in'

/** All that sets the sign-ins of one business line apart from those of the others. */
export interface SignInLine {
  /** Where the platform keeps these sign-ins. */
  api: string
  /** Where their pages stand. */
  pages: string
  /** The checklists that the app brings along, where the platform has none. */
  builtIn?: Lacking
  list: {
    title: string
    path: string
    placeholder: string
    /** Where the back control leads when no page is below. */
    backTo?: string
    /** What a card says below the lines that all cards have. */
    lines: (row: SignInRecord) => [caption: string, value?: string][]
    tap: TapRule
    /** The buttons of a card. */
    offers: (row: SignInRecord, viewer: Viewer) => Offer[]
    /** Everybody sees that the city has audited, not only who may do so. */
    tellsCityAudit?: boolean
  }
  detail: { title: string; fields: Field<SignIn>[] }
  form: {
    title: string
    /** Completes an open sign-in that has arrived. */
    prepare?: (signIn: SignIn) => void
    use: (source: Loaded<SignIn>) => Filling
  }
}

export interface Viewer {
  userId: string
  mayAudit: (company: Company) => boolean
}

export interface Offer {
  text: string
  open: () => void
}

/** What the signer is asked on a page, and what is checked before it is sent. */
export interface Questions {
  fields: Field<SignIn>[]
  checks: Check<SignIn>[]
}

export interface Filling extends Questions {
  /** A last question; nothing is sent when it answers false. */
  confirm?: (signIn: SignIn) => Promise<boolean> | true
  texts?: (signIn: SignIn) => Record<'sent' | 'unsent' | 'busy', string>
  /** Where a sign-in that was sent leads instead of back. */
  goOn?: () => void
}
