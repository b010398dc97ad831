-- By device: the retry round must not read through the waiting e-invoices of an unlinked one.
DROP INDEX "ZatcaInvoice_waiting_idx";
CREATE INDEX "ZatcaInvoice_waiting_idx" ON "ZatcaInvoice" ("deviceId", "icv") WHERE "status" = 'submitted';
