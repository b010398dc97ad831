/*
 * Ties each request about backups and missing sales to the right it needs and the service method
 * that answers it. Input and actor are passed on unchanged, and the actor only where the service
 * takes one.
 */
import { type Handler, handler } from '#main/runtime/index.ts'
import type { BackupServices } from './services.ts'

/**
 * Confirming the notice of missing sales needs no more than the right to read backups.
 */
export const backupHandlers = ({ backups, restore, missingSales }: BackupServices): readonly Handler[] => [
  handler('backup:list', 'backup.read', () => backups.list()),
  handler('backup:create', 'backup.create', (_input, actor) => backups.createManual(actor)),
  handler('backup:validate', 'backup.read', id => backups.validate(id)),
  handler('backup:restore', 'backup.restore', (input, actor) => restore.restore(input, actor)),
  handler('backup:get-settings', 'backup.read', () => backups.getSettings()),
  handler('backup:update-settings', 'backup.manage', (input, actor) => backups.updateSettings(input, actor)),
  handler('missing-sales:find', 'backup.read', () => missingSales.find()),
  handler('missing-sales:confirm', 'backup.read', (_input, actor) => missingSales.confirm(actor)),
]
