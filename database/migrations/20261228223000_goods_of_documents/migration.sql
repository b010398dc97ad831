-- What a sale or purchase moved of one product is found without its other lines.
DROP INDEX "InventoryMovement_referenceId_idx";
CREATE INDEX "InventoryMovement_referenceId_idx" ON "InventoryMovement" ("referenceId", "productId");
