/*
 * Answers which functions a user may open, by matching the user's party against a fixed table. An
 * entry without parties is open to everybody.
 */
import { everybody, type Party } from '../../blocks/persons/people'
import type { Platform } from '../../machinery/platform'

/** Which functions the app offers to a user. */
export default function menu(platform: Platform): void {
  platform.on('GET', 'blade-system/appmenu/buttons', ({ userId }) => {
    // A user who isn't found has no party and gets just the four entries without a list. A
    // designer gets those and `remoteViewing`, with the path '/scene/remoteViewing'.
    const party = everybody.find(({ id }) => id === userId)?.party
    return functions
      .filter(([, , parties]) => !parties || (party && parties.includes(party)))
      .map(([code, group]) => ({ code, path: `/${group}/${code}` }))
  })
}

/**
 * These lists are read while the table below is built, so they must stand above it. The table
 * itself is read only when a request comes in, which is why the handler can stand before it.
 */
const site: Party[] = ['operator', 'supervision', 'construction']
const overseers: Party[] = ['operator', 'supervision']
const planners: Party[] = ['operator', 'supervision', 'design', 'survey']

/** Code, group, and the parties that have the function when it isn't everybody's. */
const functions: [code: string, group: string, parties?: Party[]][] = [
  ['photographic', 'tools'],
  ['videoCapture', 'tools'],
  ['addvzface', 'tools', site],
  ['remoteViewing', 'scene', planners],
  ['jsgldailywork', 'scene', site],
  ['jsglsignin', 'scene', site],
  ['videospecial', 'scene', site],
  ['jsfacemetting', 'scene', site],
  ['whgzdailywork', 'scene', site],
  ['whgzsignin', 'scene', site],
  ['whvideospecial', 'scene', site],
  ['mainsuperstand', 'scene', overseers],
  ['isagainPlacing', 'scene', site],
  ['videoConnection', 'scene', overseers],
  ['concealprojectreport', 'scene', site],
  ['safecheck', 'scene', overseers],
  ['InternalAcceptance', 'scene', site],
  ['whInternalAcceptance', 'scene', site],
  ['deliveryandAcceptance', 'scene', site],
  ['videodimensioncheck', 'scene', site],
  ['vmonitor', 'scene', overseers],
  ['flightsitesingle', 'flight', ['operator']],
  ['flightvideoonline', 'flight', ['operator']],
  ['flightsingleapproval', 'flight', ['operator']],
  ['knowledge', 'my'],
  ['notice', 'my'],
]
