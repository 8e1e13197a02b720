import type { Platform } from '../../machinery/platform'

/** How much waits for a user beside the tasks: the numbers on the tabs and on the entries of the apps tab. */
export default function counts(platform: Platform): void {
  platform.on('GET', 'orvex/videoonline/chatroom-listCount', () => platform.state(meetingCounts))
}

/** Families whose lists are counted here write their own number. */
export function meetingCounts() {
  return {
    videoCountOne: 2,
    videoCountThree: 1,
    whVideoCountThree: 0,
    videoCountFour: 1,
    videoCountFive: 0,
    videoCountSix: 1,
    videoCountSeven: 1,
    jsVideoCountEight: 4,
    whVideoCountEight: 2,
    videoCountNine: 1,
    videoCountTen: 0,
    videoCountEleven: 0,
    videoCountTwelve: 1,
  }
}
