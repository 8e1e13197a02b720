import type { Rolldown } from 'vite'

const large = Object.entries({
  encoder: /node_modules.mediabunny/,
  database: /node_modules.sql\.js/,
})

/**
 * How the code is cut into files; a group takes what it needs and no group before it has. On a bad line every file costs
 * a round trip, so there are few: for the login, for the inbox, and for all other pages. A large package stands apart,
 * where an update of the app leaves it alone, and so do the few pages that can't start without it. So does what the compiler
 * adds to the database for older browsers: a file that imports the app's own code has another name in each version.
 */
export const groups: Rolldown.CodeSplittingGroup[] = [
  { name: 'class-fields', test: /@oxc-project.runtime.*defineProperty/ },
  { name: 'start', tags: ['$initial'] },
  { name: 'inbox', test: /src.(pages.task.home\.vue|app.page-files)/ },
  ...large.map(([name, test]) => ({ name, test })),
  ownCode('pages', undefined),
  ...large.map(([name]) => ownCode(`${name}-pages`, name)),
]

/** Our modules that need this large package, or none. */
function ownCode(name: string, needs: string | undefined): Rolldown.CodeSplittingGroup {
  return {
    debugName: name,
    test: (id) => !id.includes('node_modules'),
    name: (id, graph) => (largePackageOf(id, graph) === needs ? name : null),
  }
}

function largePackageOf(id: string, graph: Rolldown.ChunkingContext): string | undefined {
  const needed = new Set([id])
  for (const module of needed) graph.getModuleInfo(module)?.importedIds.forEach((next) => needed.add(next))
  return large.find(([, test]) => [...needed].some((module) => test.test(module)))?.[0]
}
