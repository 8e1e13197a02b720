/** YYYY-MM-DD HH:MM:SS, as clocks in the province show it. */
export const timeText = (time = new Date()): string =>
  time.toLocaleString('sv-SE', { timeZone: 'Asia/Shanghai' })
