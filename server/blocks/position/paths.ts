/*
 * Answers with one fixed address for whatever usable position is asked about.
 */
import type { Platform } from '../../machinery/platform'

/** The map service, which knows the address of a position. */
export default function map(platform: Platform): void {
  platform.onOpen('GET', 'map/address', ({ fields }) => {
    // Longitude comes first, as in "104.2,26.1". A missing, zero or unreadable half leads to
    // status '0' below.
    const [longitude, latitude] = fields.location.split(',').map(Number)
    if (!longitude || !latitude) return Response.json({ status: '0', regeocode: [] })
    const streetNumber = { street: '白沙路', number: '18号' }
    const addressComponent = { province: '沧屿省', city: '云汀市', district: '松溪县', streetNumber }
    return Response.json({ status: '1', regeocode: { addressComponent } })
  })
}
