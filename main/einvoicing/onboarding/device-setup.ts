/*
 * Creates devices, renews their signing requests and unlinks them, all without a call to the
 * gateway from here. The manager does the work and this code records how it ended, as ok, refused
 * or fail, before the result or the error goes back to the caller. Creating a device and
 * generating a request share one helper that journals failures, while unlinking keeps its own
 * account because it can succeed for some devices and fail for others.
 */
import type { AuthenticatedUser } from '#contract/access.ts'
import { AuthDomainError, notFound, refusal } from '#contract/domain-error.ts'
import {
  type ZatcaCreatedDevice,
  type ZatcaDeviceForm,
  zatcaDeviceFormSchema,
} from '#contract/zatca-onboarding.ts'
import { fillCompanyProfile } from '#main/documents/index.ts'
import { reasonOf } from '#main/einvoice/index.ts'
import { attempt, type Db } from '#main/runtime/index.ts'
import { sha256 } from '../devices/certificates/certificate-token.ts'
import { BOTH_INVOICE_TYPES } from '../devices/configuration.ts'
import { KeyIsCertified } from '../devices/device-keys.ts'
import { deviceMessages } from '../devices/device-messages.ts'
import { getActiveDevices, loadDevice, type ZatcaDeviceRow } from '../devices/device-records.ts'
import type { ZatcaManager } from '../devices/manager.ts'
import type { Operation } from '../devices/operation.ts'
import { type JournalSubject, journal } from './journal.ts'

/** What is done to a device without the tax authority, each with its journal row. */
export class DeviceSetup {
  readonly #db: Db
  readonly #manager: ZatcaManager

  constructor(db: Db, manager: ZatcaManager) {
    this.#db = db
    this.#manager = manager
  }

  /** Checks the form itself, because a refused one is journaled too. */
  createDevice(payload: unknown, user: AuthenticatedUser): ZatcaCreatedDevice {
    // Until the form has been checked there is neither a device nor a trustworthy environment to
    // name in the row.
    const nobody = { user, step: 'device.create', deviceId: null, environment: null } as const
    // Parsed without throwing, so that the issues can be journaled before the error is passed on.
    // A short postal code is noted as "postalCode: POSTAL_CODE_5_DIGITS".
    const { success, data: form, error } = zatcaDeviceFormSchema.safeParse(payload)
    if (!success) {
      const issues = error.issues.map(({ path, message }) => `${path.join('.')}: ${message}`)
      journal(this.#db, nobody, 'refused', { issues })
      throw error
    }
    const subject = { ...nobody, environment: form.environment }
    const created = this.#orJournalFailure(subject, () => this.#manager.createDevice(form))
    // Comes after the device has been created, so a refused form leaves the company profile
    // untouched. It runs in a transaction of its own.
    attempt('zatca:create-device:company', () => this.#db.transaction(tx => fillCompanyProfile(tx, form)))
    const { deviceId, egsSerialNumber, csr } = created
    // The new device's id is known only now. The request is recorded by its hash, not by its text.
    journal(this.#db, { ...subject, deviceId }, 'ok', {
      egsSerialNumber,
      ...sellerOf(form),
      csrSha256: sha256(csr),
    })
    return { success: true, ...created }
  }

  generateCsr(deviceId: string, user: AuthenticatedUser): { csr: string } {
    const device = loadDevice(this.#db, deviceId)
    // An unknown device is turned away without a journal row.
    if (!device) throw notFound(deviceMessages.deviceUnknown)
    const subject = { user, step: 'csr.generate', deviceId, environment: device.environment } as const
    const { csr } = this.#orJournalFailure(subject, () => this.#manager.generateCsr(deviceId))
    journal(this.#db, subject, 'ok', { csrSha256: sha256(csr) })
    return { csr }
  }

  unlink(user: AuthenticatedUser): { devices: number } {
    // Read before unlinking, because afterwards these devices no longer count as active and their
    // serial numbers and counters would be missing from the rows.
    const linked = getActiveDevices(this.#db)
    const write = (device: ZatcaDeviceRow | undefined, outcome: 'ok' | 'fail', fields: object) =>
      journal(
        this.#db,
        { user, step: 'unlink', deviceId: device?.id ?? null, environment: device?.environment ?? null },
        outcome,
        { egsSerialNumber: device?.egsSerialNumber ?? null, lastIcv: device?.currentIcv ?? null, ...fields },
      )
    try {
      const { devices } = this.#manager.unlinkAll()
      // With nothing linked, one row with null device fields is still written. Otherwise each row
      // carries the total for the whole call.
      for (const device of linked.length > 0 ? linked : [undefined])
        write(device, 'ok', { devicesUnlinked: devices })
      return { devices }
    } catch (failure) {
      // it may have stopped halfway
      const left = new Set(getActiveDevices(this.#db).map(({ id }) => id))
      // Devices that are no longer active were unlinked before the failure. With two linked and
      // one left, the one that is gone is recorded as ok with a count of 1, and the other as a
      // failure.
      for (const device of linked)
        if (left.has(device.id)) write(device, 'fail', { error: reasonOf(failure) })
        else write(device, 'ok', { devicesUnlinked: linked.length - left.size })
      // The caller still gets the error, although some devices may be gone. Calling again deals
      // with those that are left.
      throw failure
    }
  }

  /**
   * Returns the data of a successful operation and leaves the "ok" row to the caller, which adds
   * details from that data. Otherwise it writes one row and throws.
   */
  #orJournalFailure<Data>(subject: JournalSubject, operation: () => Operation<Data>): Data {
    let result: Operation<Data>
    try {
      result = operation()
    } catch (failure) {
      // A domain error is a deliberate refusal. Other exceptions, and results that report no
      // success, are journaled as failures.
      if (failure instanceof AuthDomainError)
        journal(this.#db, subject, 'refused', { reasons: [journalReason(failure)] })
      else journal(this.#db, subject, 'fail', { error: reasonOf(failure) })
      throw failure
    }
    if (result.success) return result.data
    journal(this.#db, subject, 'fail', { error: result.error })
    // An unsuccessful result becomes an exception here, so callers handle one kind of failure. The
    // manager's text goes along as the detail.
    throw refusal(deviceMessages.requestNotMade, { detail: result.error })
  }
}

/**
 * A certified key gets a fixed English reason in the journal, whatever message the user sees.
 */
const journalReason = (refused: AuthDomainError): string =>
  refused instanceof KeyIsCertified ? 'certificate already issued for the current key' : refused.message

/**
 * What the journal keeps of the seller. The address is put together as "2322 street, district,
 * city 12211", and a form without an invoice type is recorded with both types, as '1100'.
 */
const sellerOf = (form: ZatcaDeviceForm) => ({
  commonName: form.commonName,
  vatNumber: form.vatNumber,
  crNumber: form.crNumber,
  organizationName: form.organizationName,
  address: `${form.buildingNumber} ${form.street}, ${form.district}, ${form.city} ${form.postalCode}`,
  invoiceTypes: form.invoiceType ?? BOTH_INVOICE_TYPES,
})
