/** The address of a sample photo of a building site; each number gives another one. */
export const samplePicture = (origin: string, number: number | string) =>
  `${origin}/api/sample-picture?number=${number}`
