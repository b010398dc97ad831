/*
 * Loads the onboarding journal when the tab mounts, lists it with an optional filter, and saves it
 * as a JSON file. One request feeds both the list and the export: the checkbox narrows only what
 * is drawn, while the export gets the whole loaded journal. Which entry is open is kept here and
 * not in the entries, so opening one closes the one before it.
 */
import { Download, ScrollText } from 'lucide-react'
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { ZatcaJournalEntry } from '#contract/zatca-onboarding.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { Checkbox } from '#renderer/ui/checkbox.tsx'
import { downloadExport } from '#renderer/ui/download-export.ts'
import { EmptyState } from '#renderer/ui/empty-state.tsx'
import { Loaded } from '#renderer/ui/loaded.tsx'
import { Card, PageHeader } from '#renderer/ui/page.tsx'
import { contentOf, readAsDataUrl } from '#renderer/ui/read-as-data-url.ts'
import { RefreshButton } from '#renderer/ui/refresh-button.tsx'
import { useAction } from '#renderer/ui/use-action.ts'
import { useRequest } from '#renderer/ui/use-request.ts'
import { LogEntry } from './log-entry.tsx'

/** The journal of every onboarding step, newest first. */
export function OnboardingLogTab() {
  const log = useRequest(() => ipcClient.zatca.onboardingLog(), [])
  const exporting = useAction()
  const [isFailuresOnly, setFailuresOnly] = useState(false)
  // Holds a single id, so at most one entry is told that it is open. It starts undefined, which
  // matches no entry.
  const [openId, setOpenId] = useState<number>()
  // Until the first answer this is an empty list, which also keeps the export button disabled.
  const entries = log.value ?? []
  // With the box clear, the first test is true for each entry and nothing is dropped. With it
  // ticked, only 'fail' and 'refused' remain.
  const shown = entries.filter(
    ({ outcome }) => !isFailuresOnly || outcome === 'fail' || outcome === 'refused',
  )
  // Both errors share one alert, and a failed load takes precedence over a failed export.
  const error = log.error ?? exporting.error?.message
  return (
    <div className="flex flex-col gap-3">
      <PageHeader
        isSection
        title="سجل الربط مع الهيئة"
        description="كل خطوة في ربط الجهاز: من نفّذها ومتى، ورد الهيئة. السجل لا يُعدَّل ولا يُحذف، ورمز OTP والمفاتيح السرية لا تُسجَّل."
      >
        <Checkbox className="me-2" checked={isFailuresOnly} onCheckedChange={setFailuresOnly}>
          الفشل والرفض فقط
        </Checkbox>
        <RefreshButton request={log} />
        <Button disabled={entries.length === 0} onClick={() => exporting.run(() => exportLog(entries))}>
          <Download />
          تصدير السجل
        </Button>
      </PageHeader>
      {error && <Alert>{error}</Alert>}
      <Card>
        <Loaded request={log} label="…" className={log.value ? undefined : 'min-h-40'}>
          {() =>
            shown.length > 0 ? (
              <ol className="divide-y">
                {shown.map(entry => (
                  <LogEntry key={entry.id} entry={entry} isOpen={entry.id === openId} onOpen={setOpenId} />
                ))}
              </ol>
            ) : (
              <EmptyState
                icon={<ScrollText />}
                title="لا توجد خطوات مسجلة بعد."
                isNarrowed={entries.length > 0}
              />
            )
          }
        </Loaded>
      </Card>
    </div>
  )
}

async function exportLog(entries: readonly ZatcaJournalEntry[]): Promise<void> {
  // The first ten characters of the ISO string are the UTC date, as in 2025-03-15.
  const fileName = `zatca-onboarding-log-${new Date().toISOString().slice(0, 10)}.json`
  // The Blob turns the text into UTF-8 bytes, so Arabic in the entries survives the way through
  // the data URL.
  const json = await readAsDataUrl(new Blob([JSON.stringify(entries, null, 2)]))
  await downloadExport(fileName, 'application/json', contentOf(json))
}
