import { X509Certificate } from 'node:crypto'
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { createCA, createCert } from 'mkcert'

export interface Certificate {
  key: string
  cert: string
  /** Who signed it. A browser keeps the app for use without a signal only on a phone that has installed this. */
  authority: string
}

const file = '.cache/certificate.json'

/** A certificate for this machine's address; it is kept while it fits, so that a phone installs its authority once. */
export async function certificateFor(address: string): Promise<Certificate> {
  const kept = existsSync(file) ? (JSON.parse(readFileSync(file, 'utf8')) as Certificate) : undefined
  if (kept && fits(new X509Certificate(kept.cert), address)) return kept
  const made = await makeCertificate(address)
  mkdirSync('.cache', { recursive: true })
  writeFileSync(file, JSON.stringify(made), { mode: 0o600 })
  return made
}

function fits(certificate: X509Certificate, address: string): boolean {
  return !!certificate.checkIP(address) && new Date(certificate.validTo) > new Date()
}

/** The key of the authority is thrown away: a phone that trusts it trusts this one certificate and no other. */
async function makeCertificate(address: string): Promise<Certificate> {
  const validity = 365
  const organization = 'Field client, for development'
  const ca = await createCA({ organization, countryCode: 'CN', state: '-', locality: '-', validity })
  const { key, cert } = await createCert({ ca, domains: [address, 'localhost'], validity })
  return { key, cert, authority: ca.cert }
}
