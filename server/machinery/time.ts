/** YYYY-MM-DD HH:MM:SS in this machine's time zone: the app reads the clock of its phone, and "today" must be the same. */
export const timeText = (time = new Date()): string => time.toLocaleString('sv-SE')
