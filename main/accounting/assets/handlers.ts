/*
 * Ties the channels for fixed assets to the functions that do the work, all on the one database
 * given. Listing asks for 'accounting.read' and takes no input, while whatever can post entries
 * asks for 'accounting.post' and passes on its actor.
 */
import { type Db, type Handler, handler } from '#main/runtime/index.ts'
import { listAssets } from './asset-summaries.ts'
import { createAsset } from './create-asset.ts'
import { disposeAsset } from './dispose-asset.ts'
import { runDepreciation } from './run-depreciation.ts'

export const assetHandlers = (db: Db): readonly Handler[] => [
  handler('accounting:assets', 'accounting.read', () => listAssets(db)),
  handler('accounting:create-asset', 'accounting.post', (input, actor) => createAsset(db, input, actor)),
  handler('accounting:run-depreciation', 'accounting.post', (input, actor) =>
    runDepreciation(db, input, actor),
  ),
  handler('accounting:dispose-asset', 'accounting.post', (input, actor) => disposeAsset(db, input, actor)),
]
