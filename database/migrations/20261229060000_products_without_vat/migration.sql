-- How the products for sale are taxed, which a sale of an online order asks for.
CREATE INDEX "Product_vat_idx" ON "Product" ("taxCategory", "taxExemptionCode", "sku")
  WHERE "isActive" = 1 AND "itemKind" = 'sale';
