import { get, set } from 'idb-keyval'
import type { Database as Sqlite, SqlJsStatic, SqlValue } from 'sql.js'
import { lastingStore } from './lasting-store'
import { oneAtATime } from './turns'

/**
 * The SQL database on the phone. It is one file; an operation opens it, works on it and closes it again. What an
 * operation changed is written whole when it has succeeded, and not at all when one of its statements failed.
 */

/** A table: its name, and the declaration of each column. */
export interface Table {
  name: string
  columns: Record<string, string>
}

/** What an operation can do; values are always bound, never part of a statement's text. */
export interface Changes {
  /** Makes the table unless it stands already. */
  create(table: Table): void
  /** Adds rows, of which the columns of the table are taken. */
  insert(table: Table, rows: object[]): void
  execute(sql: string, values?: SqlValue[]): void
}

const files = lastingStore('database')
const fileName = 'app.db'

/** The rows that a query finds, as records keyed by column name. A table that nobody has made yet has none. */
export function selectRows<T>(sql: string, values: SqlValue[] = []): Promise<T[]> {
  return inTurn('shared', () => withFile((database) => rowsOf<T>(database, sql, values))).catch((error) => {
    if (String(error).includes('no such table')) return []
    throw error
  })
}

/**
 * Runs several statements as one change: all of them count, or none.
 *
 *     await changeDatabase((changes) => {
 *       changes.create(projectTable)
 *       changes.insert(projectTable, projects)
 *     })
 */
export function changeDatabase(work: (changes: Changes) => void): Promise<void> {
  return inTurn('exclusive', () =>
    withFile(async (database) => {
      database.run('BEGIN')
      work({
        create: (table) => database.run(creationOf(table)),
        insert: (table, rows) => insertRows(database, table, rows),
        execute: (sql, values) => database.run(sql, values),
      })
      database.run('COMMIT')
      await set(fileName, database.export(), files)
    }),
  )
}

/** The pattern of `LIKE ? ESCAPE '\'` that finds a text anywhere in a value. */
export function containing(text: string): string {
  return `%${text.replace(/[\\%_]/g, '\\$&')}%`
}

async function withFile<T>(work: (database: Sqlite) => T): Promise<Awaited<T>> {
  const [{ Database }, file] = await Promise.all([loadSqlite(), get<Uint8Array>(fileName, files)])
  const database = new Database(file)
  try {
    return await work(database)
  } finally {
    database.close()
  }
}

function rowsOf<T>(database: Sqlite, sql: string, values: SqlValue[]): T[] {
  const statement = database.prepare(sql, values)
  const rows: T[] = []
  while (statement.step()) rows.push(statement.getAsObject() as T)
  return rows
}

function creationOf({ name, columns }: Table): string {
  const declared = Object.entries(columns).map(([column, type]) => `${column} ${type}`)
  return `CREATE TABLE IF NOT EXISTS ${name} (${declared.join(', ')})`
}

function insertRows(database: Sqlite, { name, columns }: Table, rows: object[]): void {
  const names = Object.keys(columns)
  const insertion = database.prepare(`INSERT INTO ${name} (${names}) VALUES (${names.map(() => '?')})`)
  for (const row of rows as Record<string, SqlValue | undefined>[]) {
    insertion.run(names.map((column) => row[column] ?? null))
  }
}

/** Loads the database's program ahead of its first use, while something else is waited for. */
export function prepareDatabase(): void {
  // The first statements are the slowest, whatever they work on.
  loadSqlite()
    .then(({ Database }) =>
      new Database().run('CREATE TABLE warm (id PRIMARY KEY); INSERT INTO warm VALUES (1)').close(),
    )
    .catch(() => undefined)
}

let sqlite: Promise<SqlJsStatic> | undefined

function loadSqlite(): Promise<SqlJsStatic> {
  sqlite ??= startSqlite().catch((error: unknown) => {
    sqlite = undefined
    throw error
  })
  return sqlite
}

async function startSqlite(): Promise<SqlJsStatic> {
  const [{ default: start }, { default: program }] = await Promise.all([
    import('sql.js'),
    import('sql.js/dist/sql-wasm-browser.wasm?url'),
  ])
  return start({ locateFile: () => program })
}

const inThisWindow = oneAtATime()

/** One change at a time, in all windows of the app; browsers know such locks at secure addresses only. */
function inTurn<T>(mode: LockMode, work: () => Promise<T>): Promise<T> {
  if (navigator.locks) return navigator.locks.request('database', { mode }, work) as Promise<T>
  return inThisWindow(work)
}
