/*
 * Declares the tables for accounts, roles, permissions, sessions and the audit trail, from which
 * Drizzle builds its queries and the row types are inferred. Users and roles are joined through
 * `UserRole`, roles and permissions through `RolePermission`, by id and not by key.
 */
import { integer, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { createdAt, flag, recordKeys, updatedAt } from '#main/runtime/index.ts'

export const users = sqliteTable('User', {
  ...recordKeys(),
  username: text().notNull(),
  displayName: text().notNull(),
  passwordHash: text().notNull(),
  passwordAlgorithm: text().notNull().default('scrypt-v1'),
  isActive: flag().notNull().default(true),
  failedLoginCount: integer().notNull().default(0),
  lockedUntil: text(),
  lastLoginAt: text(),
  createdAt: createdAt(),
  updatedAt: updatedAt(),
})

export const roles = sqliteTable('Role', {
  ...recordKeys(),
  key: text().notNull(),
  name: text().notNull(),
  description: text().notNull(),
  isSystem: flag().notNull().default(false),
  isActive: flag().notNull().default(true),
})

/** May hold keys that an earlier build knew: what is read from here passes through `asPermissionKey`. */
export const permissions = sqliteTable('Permission', {
  ...recordKeys(),
  key: text().notNull(),
  description: text().notNull(),
  group: text().notNull(),
})

/**
 * `seq` is the order in which roles are read back for a user. `assignedByUserId` is null when the
 * system user made the link, as it has no row to point to.
 */
export const userRoles = sqliteTable('UserRole', {
  seq: integer().primaryKey(),
  userId: text().notNull(),
  roleId: text().notNull(),
  assignedByUserId: text(),
})

export const rolePermissions = sqliteTable('RolePermission', {
  seq: integer().primaryKey(),
  roleId: text().notNull(),
  permissionId: text().notNull(),
  assignedByUserId: text(),
})

export const authSessions = sqliteTable('AuthSession', {
  ...recordKeys(),
  userId: text().notNull(),
  tokenHash: text().notNull(),
  deviceLabel: text().notNull(),
  expiresAt: text().notNull(),
  revokedAt: text(),
  lastUsedAt: text(),
})

/**
 * The values before and after a change are kept as JSON text. Either may be null: a creation, for
 * one, has no old value.
 */
export const auditLogs = sqliteTable('AuditLog', {
  ...recordKeys(),
  actorUserId: text(),
  action: text().notNull(),
  entity: text().notNull(),
  entityId: text(),
  oldValueJson: text(),
  newValueJson: text(),
  metadataJson: text(),
  createdAt: createdAt(),
})
