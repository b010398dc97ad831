/*
 * Shows the device's settings and its place in the invoice chain as two boxes of read-only rows,
 * all taken from `status`.
 */
import { Box, InfoRows } from '../portal-pieces.tsx'
import { environmentOf, type TabProps } from '../portal-status.ts'
import { InEnglish } from './in-english.tsx'

export function DeviceTab({ status }: Pick<TabProps, 'status'>) {
  // `config` may be missing, hence the 'N/A' rows. The hash uses `||`, so an empty text counts as
  // no earlier invoice too, while a counter of 0 is passed on as it is.
  const { device, config } = status
  return (
    <InEnglish>
      <Box title="Device Configuration">
        <InfoRows
          rows={[
            ['Device ID', device.id],
            ['EGS Serial Number', device.egsSerialNumber],
            ['Common Name', device.commonName],
            ['Environment', environmentOf(status)],
            ['VAT Number', config?.vatNumber ?? 'N/A'],
            ['Invoice Types', config?.invoiceTypes ?? 'N/A'],
          ]}
        />
      </Box>
      <Box title="Chain Status">
        <InfoRows
          rows={[
            ['Invoice Counter (ICV)', device.currentIcv],
            ['Previous Invoice Hash (PIH)', device.lastPih || 'None (first invoice)'],
          ]}
        />
      </Box>
    </InEnglish>
  )
}
