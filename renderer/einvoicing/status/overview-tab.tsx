/*
 * Sums up the device, its invoice counts and its certificate in three read-only boxes. Everything
 * comes from `status`, and nothing is requested or changed here. Only the verdict on the
 * certificate is worked out on the spot, against the clock at the time of rendering.
 */
import { CircleAlert, CircleCheck } from 'lucide-react'
import { daysUntil, formatDate, formatDateTime } from '#renderer/ui/format-date.ts'
import { Box, InfoRows } from '../portal-pieces.tsx'
import { type DeviceStatus, environmentOf, type TabProps } from '../portal-status.ts'
import { InEnglish } from './in-english.tsx'

export function OverviewTab({ status }: Pick<TabProps, 'status'>) {
  // `config` and `certificate` may both be missing: the first leaves 'N/A' in its row, the second
  // turns the whole box into a warning.
  const { device, config, certificate, stats } = status
  return (
    <InEnglish>
      <Box title="Device Status">
        <InfoRows
          className="lg:grid-cols-2"
          rows={[
            ['EGS Serial', device.egsSerialNumber],
            ['Common Name', device.commonName],
            ['Environment', environmentOf(status)],
            ['VAT Number', config?.vatNumber ?? 'N/A'],
            ['Current ICV', device.currentIcv],
            ['Last PIH', device.lastPih || 'None'],
          ]}
        />
      </Box>
      <Box title="Invoice Statistics">
        <InfoRows
          className="lg:grid-cols-2"
          rows={[
            ['Total Invoices', stats.totalInvoices],
            ['Pending', stats.pending],
            ['Last Invoice', stats.lastInvoiceAt ? formatDateTime(stats.lastInvoiceAt) : 'None'],
          ]}
        />
      </Box>
      <Box title="Certificate Status">
        {certificate ? (
          <Certificate {...certificate} />
        ) : (
          <Warning>No certificate - complete onboarding</Warning>
        )}
      </Box>
    </InEnglish>
  )
}

/**
 * Expired means a negative number of days, the same limit as in `certificateLife`, so a
 * certificate with 0 days left still shows as active. One without an expiry date shows 'N/A' and
 * counts as active too, since there is no date to compare.
 */
const Certificate = ({ type, createdAt, expiresAt }: NonNullable<DeviceStatus['certificate']>) => (
  <>
    <InfoRows
      rows={[
        ['Type', type],
        ['Created', formatDate(createdAt)],
        ['Expires', expiresAt ? formatDate(expiresAt) : 'N/A'],
      ]}
    />
    {expiresAt && daysUntil(expiresAt, Date.now()) < 0 ? (
      <Warning>Certificate has expired</Warning>
    ) : (
      <p className="flex items-center gap-2 font-medium text-good">
        <CircleCheck className="size-4.5" aria-hidden />
        Certificate is active
      </p>
    )}
  </>
)

/**
 * The icon is hidden from screen readers, so the text has to carry the whole message.
 */
const Warning = ({ children }: { readonly children: string }) => (
  <p className="flex items-center gap-2 font-medium text-warn">
    <CircleAlert className="size-4.5" aria-hidden />
    {children}
  </p>
)
