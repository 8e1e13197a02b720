/** The address of a sample photo of a building site; each number gives another one. */
export const samplePicture = (origin: string, number: number | string) =>
  `${origin}/api/sample-picture?number=${number}`

/** What seeds hold in place of links: records keep paths too, which the app completes. */
export const seededPicture = (number: number) => `sample-picture?number=${number}`
export const seededDocument = 'sample.pdf'
