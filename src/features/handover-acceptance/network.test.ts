/*
 * Runs `useNetwork` inside a small mounted app with a mocked `request`, because its watchers and
 * the page it looks up need a component. The cases cover a refused question that is asked again,
 * and two answers that arrive in the wrong order.
 */
import { createApp, reactive } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { RequestFailure } from '@/common/helper'
import { configurePages, pageKey, reLaunch, topPage, type Page } from '@/platform/pages'
import type { Handover } from './handover'
import { useNetwork, type Network } from './network'

/**
 * Vitest moves `vi.mock` above the imports, so the mock has to be hoisted as well to exist when
 * the factory runs.
 */
const server = vi.hoisted(() => ({ request: vi.fn<() => Promise<unknown>>() }))
vi.mock('@/common/helper', async (actual) => ({ ...(await actual<object>()), ...server }))

beforeEach(() => {
  configurePages({ routes: { form: {} }, tabs: [], entry: '' })
  reLaunch('form')
  server.request.mockReset()
})

function open(record: Handover): Network {
  let network!: Network
  const form = createApp({
    setup() {
      network = useNetwork(
        () => record,
        (fill) => fill(record),
      )
      return () => null
    },
  })
  form.provide(pageKey, topPage.value as Page).mount(document.createElement('div'))
  return network
}

const refusal = () => Promise.reject(new RequestFailure('refused'))

test.each([
  ['names the scale', { 设计规模: '35米单管塔' }, '35米单管塔'],
  ['names none', { 入网状态: '已入网' }, ''],
  ['knows nothing of the site', null, '旧'],
])('a handover goes with the scale that the network management knows: it %s', async (_, data, scale) => {
  const record = reactive({ acceptRequir: '2', repairContent: '旧' } as Handover)
  // Mounting sends the first question, which is refused, and the first `ask` sends the second. The
  // last `ask` finds data and sends nothing, even after null, which leaves the old scale in place.
  server.request.mockImplementationOnce(refusal).mockResolvedValue(data)
  const network = open(record)
  await network.ask()
  expect(record.repairContent).toBe(scale)
  await network.ask()
  expect(server.request).toHaveBeenCalledTimes(2)
})

test('a question that is refused after a later one was answered takes nothing away', async () => {
  let refuse!: (failure: RequestFailure) => void
  const late = new Promise((_, reject) => (refuse = reject))
  server.request.mockReturnValueOnce(late).mockResolvedValue({ 设计规模: '35米单管塔' })
  const network = open(reactive({ acceptRequir: '2' } as Handover))
  await network.ask()
  refuse(new RequestFailure('status'))
  // A timer turn lets the late rejection pass through `ask` before the data is compared.
  await new Promise((settled) => setTimeout(settled))
  expect(network.data.value).toEqual({ 设计规模: '35米单管塔' })
})
