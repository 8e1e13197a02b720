/** Kinds of pieces in a picture's packets. */
const wholePicture = 5
const parameterSet = 7
const severalPieces = 24
const partOfPiece = 28

/**
 * What a decoder has to know of a picture. Most cameras send it along; others tell it in their description only, which
 * browsers don't read. For these it is put before each whole picture, with which a decoder can begin.
 */
export class ParameterSets {
  private readonly missing: Buffer[]
  private lastTime = -1
  private added = 0

  constructor(description: string) {
    const sets = /sprop-parameter-sets=([^;\s]+)/.exec(description)?.[1].split(',') ?? []
    this.missing = sets.map((set) => Buffer.from(set, 'base64'))
  }

  /** The packets to send in place of one that has come. */
  complete(packet: Buffer): Buffer[] {
    const kind = kindOf(packet)
    if (kind === parameterSet) this.missing.length = 0
    const time = packet.readUInt32BE(4)
    const begins = kind === wholePicture && time !== this.lastTime
    if (begins) this.lastTime = time
    const packets = [...(begins ? this.missing.map((set) => carrying(set, packet)) : []), packet]
    const first = packet.readUInt16BE(2) + this.added
    for (const [place, each] of packets.entries()) each.writeUInt16BE((first + place) % 2 ** 16, 2)
    this.added += packets.length - 1
    return packets
  }
}

function kindOf(packet: Buffer): number {
  const from = 12 + 4 * (packet[0] & 0xf)
  const start = packet[0] & 0x10 ? from + 4 + 4 * packet.readUInt16BE(from + 2) : from
  const kind = packet[start] & 0x1f
  if (kind === severalPieces) return packet[start + 3] & 0x1f
  return kind === partOfPiece ? packet[start + 1] & 0x1f : kind
}

/** A packet of the same picture that doesn't end it. */
function carrying(set: Buffer, packet: Buffer): Buffer {
  const carrier = Buffer.concat([packet.subarray(0, 12), set])
  carrier[0] = 0x80
  carrier[1] &= 0x7f
  return carrier
}
