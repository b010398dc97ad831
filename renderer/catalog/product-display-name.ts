export { type NamedProduct, resolveProductDisplayName } from '#common/product-display-name.ts'
