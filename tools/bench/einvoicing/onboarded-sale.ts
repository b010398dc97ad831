/*
 * Compares the time of a cash sale in an application that reports e-invoices to a test gateway
 * with the same sale in one that does not. The comparison is made twice, while the gateway answers
 * and then while it stays silent. The waits on the monitor's counts close each pass, and they
 * expect exactly as many e-invoices as the onboarded shop sold in it.
 */
import { mkdtempDisposableSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { startTestGateway } from '#main/testing/gateway/test-gateway.ts'
import { startApplication } from '../../window/application.ts'
import { environmentFor, onboardDevice } from '../../window/onboarded-device.ts'
import { stockedShop } from '../../window/small-shop.ts'
import { type Figure, median } from '../figure.ts'
import { openCounter, untilCounted } from './counter.ts'

const ROUNDS = 150
/**
 * The first 50 of 150 rounds are timed but dropped, so each median rests on 100 sales.
 */
const WARM_UP = 50
/** Shorter than any real customer, but long enough for the last e-invoice to have been signed and reported. */
const BETWEEN_SALES_MS = 40

/** Two real applications sell in turn, and one of them is onboarded. The page takes the time. */
export async function measureOnboardedSales(): Promise<Figure[]> {
  using folder = mkdtempDisposableSync(join(tmpdir(), 'kolvenpos-bench-'))
  await using gateway = await startTestGateway()
  const environment = environmentFor(gateway)
  await using plain = await startApplication({ folder: join(folder.path, 'plain') })
  await using onboarded = await startApplication({ folder: join(folder.path, 'onboarded'), environment })
  const page = await stockedShop(onboarded)
  await onboardDevice(page, gateway)
  const sellOnboarded = await openCounter(page)
  const sellPlain = await openCounter(await stockedShop(plain))

  async function compared(name: string): Promise<Figure> {
    const times: number[] = []
    const plainTimes: number[] = []
    for (let round = 0; round < ROUNDS; round++) {
      // Taking turns within a round spreads any drift in the machine's speed over both series.
      plainTimes.push(await delay(BETWEEN_SALES_MS).then(sellPlain))
      times.push(await delay(BETWEEN_SALES_MS).then(sellOnboarded))
    }
    const [measured, against] = [median(times.slice(WARM_UP)), median(plainTimes.slice(WARM_UP))]
    return { name, measured, against, reference: 'without e-invoicing', unit: 'ms', aim: { ratio: 1.5 } }
  }

  const answering = await compared('a simplified sale of 5 lines on an onboarded device')
  await untilCounted(page, 'accepted', ROUNDS)
  // The 150 sales of the first pass must be accepted by now, or some would meet the silence and
  // add to the pending ones.
  gateway.misbehave({ kind: 'silence' }, { times: Number.POSITIVE_INFINITY })
  const hanging = await compared('the same while the gateway hangs')
  await untilCounted(page, 'pending', ROUNDS)
  return [answering, hanging]
}
