import { attachBarcodeWedge } from './wedge-reader.ts'

/**
 * Reads the scans that no screen has asked for, and drops them: they fill in no field and press no button. Fields for
 * a code say so with `data-keeps-scan`; searches needn't.
 */
export const keepScansOutOfForms = (page: Window): void =>
  void attachBarcodeWedge(page, { leavesCodeFields: true, onScan: () => {} })
