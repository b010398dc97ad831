export const BARCODE_FIELD_ID = 'register-barcode'
export const SEARCH_FIELD_ID = 'register-search'
export const CUSTOMER_FIELD_ID = 'register-customer'
/** Of the selected line. */
export const QUANTITY_FIELD_ID = 'register-quantity'

function fieldOf(id: string): HTMLInputElement | undefined {
  const field = document.getElementById(id)
  return field instanceof HTMLInputElement ? field : undefined
}

/** With its text selected, so that the next key replaces it. */
export function focusField(id: string): void {
  fieldOf(id)?.focus()
  fieldOf(id)?.select()
}

/** Every action ends here, ready for the next scan. */
export const focusBarcode = (): void => focusField(BARCODE_FIELD_ID)

/** An uncontrolled field, so that a scanner's keys cause no render. */
export const barcodeField = (): HTMLInputElement | undefined => fieldOf(BARCODE_FIELD_ID)

export const searchField = (): HTMLInputElement | undefined => fieldOf(SEARCH_FIELD_ID)
