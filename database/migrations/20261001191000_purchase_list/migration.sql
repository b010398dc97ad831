-- The list is filtered, searched and counted in this index alone: a row carries its supplier's whole snapshot.
CREATE INDEX "Purchase_list_idx" ON "Purchase" ("createdAt", "seq", "kind", "supplierId", "invoiceNumber", "id");
