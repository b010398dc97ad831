export const SAUDI_VAT_REGEX = /^3[0-9]{13}3$/

export const isValidVatNumber = (value: string | null | undefined): value is string =>
  value ? SAUDI_VAT_REGEX.test(value.trim()) : false

/** Only a buyer who is registered for VAT gets a standard invoice. */
export const computeInvoiceKind = ({
  buyerVatNumber,
}: {
  buyerVatNumber: string | null | undefined
}): 'standard' | 'simplified' => (isValidVatNumber(buyerVatNumber) ? 'standard' : 'simplified')

/** A standard invoice whose buyer has no valid VAT number. The service answers it as a refusal. */
export class BuyerVatRequiredError extends Error {}

export function assertStandardIssuable(buyerVatNumber: string | null | undefined): void {
  if (!isValidVatNumber(buyerVatNumber))
    throw new BuyerVatRequiredError(
      'STANDARD_REQUIRES_BUYER_VAT: cannot issue a standard tax invoice without a valid buyer VAT number (15 digits starting and ending with 3).',
    )
}
