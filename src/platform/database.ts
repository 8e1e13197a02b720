import { entries, get, keys, setMany } from 'idb-keyval'
import type { Database as Sqlite, SqlJsStatic, SqlValue } from 'sql.js'
import { lastingStore } from './lasting-store'
import { getStorage, removeStorage, setStorage } from './storage'
import { fetchPatiently } from './time-limit'
import { oneAtATime } from './turns'

/**
 * The SQL database on the phone. It is one file; an operation opens it, works on it and closes it again. What an
 * operation changed is written whole when it has succeeded, and not at all when one of its statements failed.
 */

/** A table: its name, and the declaration of each column. */
export interface Table {
  name: string
  columns: Record<string, string>
  /** Nobody could fetch its few rows again: they stand beside the file, too, in case that is damaged. */
  irreplaceable?: boolean
}

/** What an operation can do; values are always bound, never part of a statement's text. */
export interface Changes {
  /** Adds rows, of which the columns of the table are taken. */
  insert(rows: object[]): void
  execute(sql: string, values?: SqlValue[]): void
}

/** All rows of a table, as they are since this version of the file. */
interface Copy {
  table: Table
  rows: object[]
  version: number
}

declare module './storage' {
  interface Stored {
    /** The irreplaceable tables as they are since the phone has had no room for the file. */
    unwrittenTables: Copy[]
  }
}

const files = lastingStore('database')
const fileName = 'app.db'

/** The rows of a table that a query finds, as records keyed by column name. */
export function selectRows<T>(table: Table, sql: string, values: SqlValue[] = []): Promise<T[]> {
  return inTurn('shared', () =>
    withFile((database) => {
      bringUpToDate(database, table)
      return rowsOf<T>(database, sql, values)
    }),
  )
}

/**
 * Runs several statements on a table as one change: all of them count, or none.
 *
 *     await changeTable(projectTable, ({ execute, insert }) => {
 *       execute('DELETE FROM tb_project')
 *       insert(projects)
 *     })
 */
export function changeTable(table: Table, work: (changes: Changes) => void): Promise<void> {
  return inTurn('exclusive', () =>
    withFile((database) => {
      const version = versionOf(database) + 1
      database.run('BEGIN')
      database.run(`PRAGMA user_version = ${version}`)
      bringUpToDate(database, table)
      work({
        insert: (rows) => insertRows(database, table, rows),
        execute: (sql, values) => database.run(sql, values),
      })
      database.run('COMMIT')
      return write(database, table)
    }),
  )
}

/** On a full phone the few rows of an irreplaceable table still find room in the key-value store. */
async function write(database: Sqlite, changed: Table): Promise<void> {
  const others = unwrittenTables().flatMap(({ table }) => (table.name === changed.name ? [] : [table]))
  const copies = (changed.irreplaceable ? [...others, changed] : others).map((table): Copy => {
    const rows = rowsOf<object>(database, `SELECT * FROM ${table.name}`)
    return { table, rows, version: versionOf(database) }
  })
  try {
    await setMany(
      [[fileName, database.export()], ...copies.map((copy): [string, Copy] => [copy.table.name, copy])],
      files,
    )
    removeStorage('unwrittenTables')
  } catch (error) {
    if (!changed.irreplaceable) throw error
    console.warn(error)
    setStorage('unwrittenTables', copies)
  }
}

const unwrittenTables = () => getStorage('unwrittenTables') || []

/** Known before the database's program has arrived. */
export const hasSavedTables = async () => unwrittenTables().length > 0 || (await keys(files)).length > 0

/** The pattern of `LIKE ? ESCAPE '\'` that finds a text anywhere in a value. */
export function containing(text: string): string {
  return `%${text.replace(/[\\%_]/g, '\\$&')}%`
}

async function withFile<T>(work: (database: Sqlite) => T | Promise<T>): Promise<T> {
  const [{ Database }, file] = await Promise.all([loadSqlite(), get<Uint8Array>(fileName, files)])
  const use = async (database: Sqlite, copies: Copy[]) => {
    try {
      restore(database, copies)
      return await work(database)
    } finally {
      database.close()
    }
  }
  try {
    if (file?.length) return await use(new Database(file), unwrittenTables())
  } catch (error) {
    if (!/not a database|malformed/.test(String(error))) throw error
    console.error(error)
  }
  const beside = (await entries<string, Copy>(files)).flatMap(([name, copy]) =>
    name === fileName ? [] : [copy],
  )
  return use(new Database(), [...beside, ...unwrittenTables()])
}

/** A phone that ends the app may forget that a copy was removed: one that is older than the file doesn't count. */
function restore(database: Sqlite, copies: Copy[]): void {
  const written = versionOf(database)
  const newer = copies
    .filter(({ version }) => version > written)
    .sort((one, other) => one.version - other.version)
  for (const { table, rows, version } of newer) {
    database.run(`DROP TABLE IF EXISTS ${table.name}`)
    bringUpToDate(database, table)
    insertRows(database, table, rows)
    database.run(`PRAGMA user_version = ${version}`)
  }
}

/** How often the file has been changed. */
const versionOf = (database: Sqlite) =>
  rowsOf<{ user_version: number }>(database, 'PRAGMA user_version')[0].user_version

function rowsOf<T>(database: Sqlite, sql: string, values: SqlValue[] = []): T[] {
  const statement = database.prepare(sql, values)
  const rows: T[] = []
  while (statement.step()) rows.push(statement.getAsObject() as T)
  return rows
}

/** Makes a table that the phone lacks, and adds the columns that one of an earlier version lacks. */
function bringUpToDate(database: Sqlite, { name, columns }: Table): void {
  const declared = Object.entries(columns).map(([column, type]) => `${column} ${type}`)
  database.run(`CREATE TABLE IF NOT EXISTS ${name} (${declared.join(', ')})`)
  const present = rowsOf<{ name: string }>(database, `PRAGMA table_info(${name})`).map(
    (column) => column.name,
  )
  for (const [column, type] of Object.entries(columns))
    if (!present.includes(column)) database.run(`ALTER TABLE ${name} ADD COLUMN ${column} ${type}`)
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

/** Where it has not reached the phone, the next question fetches it anew. */
export const hasDatabaseProgram = () => loadSqlite().then(Boolean, () => false)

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
  // Fetched beforehand: a start that fails can't be repeated until the app's end.
  const answer = await fetchPatiently(program)
  if (!answer.ok) throw new Error(`the database's program is missing: ${answer.status}`)
  return start({ wasmBinary: await answer.arrayBuffer() })
}

const inThisWindow = oneAtATime()

/** One change at a time, in all windows of the app; browsers know such locks at secure addresses only. */
function inTurn<T>(mode: LockMode, work: () => Promise<T>): Promise<T> {
  if (navigator.locks) return navigator.locks.request('database', { mode }, work) as Promise<T>
  return inThisWindow(work)
}
