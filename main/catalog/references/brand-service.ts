/*
 * Creates and renames brands on top of the shared reference service. Each change checks the name,
 * writes the row and records the change in one transaction, so a failure at any step undoes them
 * all.
 */
import type { AuthenticatedUser } from '#contract/access.ts'
import type { CreateBrandInput, SafeBrandSummary, UpdateBrandInput } from '#contract/catalog.ts'
import { type Brand, BrandRepository } from './brand-repository.ts'
import { ReferenceService } from './reference-service.ts'
import { mapSafeBrand } from './safe-references.ts'

export class BrandService extends ReferenceService<Brand, SafeBrandSummary> {
  protected readonly entity = 'Brand'
  /**
   * Field initialisers run after the base constructor, so this.db must be set there.
   */
  protected readonly records = new BrandRepository(this.db)
  protected readonly mapSafe = mapSafeBrand

  create(input: CreateBrandInput, actor: AuthenticatedUser): SafeBrandSummary {
    const { name } = input
    return this.db.transaction(tx => {
      this.refuseTakenName(name)
      const brand = this.records.create(tx, input)
      this.recordReferenceChange(tx, brand, { actor, verb: 'create', newValue: { name } })
      return this.summaryOf(brand)
    })
  }

  update({ brandId, ...fields }: UpdateBrandInput, actor: AuthenticatedUser): SafeBrandSummary {
    const { name } = fields
    return this.db.transaction(tx => {
      // Read before the write, because the record of the change needs the old name.
      const before = this.existing(brandId)
      // The id goes along so that the brand being updated can be told apart from others with that
      // name.
      this.refuseTakenName(name, brandId)
      const brand = this.records.update(tx, brandId, fields)
      this.recordReferenceChange(tx, brand, {
        actor,
        verb: 'update',
        oldValue: { name: before.name },
        newValue: { name },
      })
      return this.summaryOf(brand)
    })
  }
}
