/*
 * Asks which of the cart's products have only expired stock left and names them in a warning. The
 * request follows the set of products, not the lines.
 */
import { ipcClient } from '#bridge/ipc-client.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { useT } from '#renderer/ui/language.ts'
import { useRequest } from '#renderer/ui/use-request.ts'
import { useRegisterStore } from './use-register-store.ts'

const warning = (names: string) => ({
  en: `Warning: the stock left of these items is past its expiry date — ${names}. Check the goods before selling.`,
  ar: `تنبيه: المتوفر من هذه الأصناف منتهي الصلاحية — ${names}. تأكد من البضاعة قبل البيع.`,
})

/** Names the cart's products of which only expired stock is left. It blocks nothing. */
export function ExpiredStockWarning() {
  const t = useT()
  const lines = useRegisterStore(cart => cart.lines)
  // Sorted and without duplicates, so a changed quantity or line order leaves the dependencies
  // equal.
  const productIds = [...new Set(lines.map(({ productId }) => productId))].sort()
  const expired = useRequest(
    async () => (productIds.length > 0 ? await ipcClient.inventory.expiredOnly(productIds) : []),
    productIds,
  )
  // A product that has left the cart since the answer finds no line and drops out.
  const names = (expired.value ?? []).flatMap(id => lines.find(line => line.productId === id)?.name ?? [])
  if (expired.error || names.length === 0) return null
  return <Alert tone="warn">{t(warning(names.join('، ')))}</Alert>
}
