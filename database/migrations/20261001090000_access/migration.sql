CREATE TABLE "User" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "username" TEXT NOT NULL UNIQUE,
  "displayName" TEXT NOT NULL,
  "passwordHash" TEXT NOT NULL,
  "passwordAlgorithm" TEXT NOT NULL DEFAULT 'scrypt-v1',
  "isActive" INTEGER NOT NULL DEFAULT 1 CHECK ("isActive" IN (0, 1)),
  "failedLoginCount" INTEGER NOT NULL DEFAULT 0,
  "lockedUntil" TEXT,
  "lastLoginAt" TEXT,
  "createdAt" TEXT NOT NULL,
  "updatedAt" TEXT NOT NULL
) STRICT;

CREATE TABLE "Role" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "key" TEXT NOT NULL UNIQUE,
  "name" TEXT NOT NULL,
  "description" TEXT NOT NULL,
  "isSystem" INTEGER NOT NULL DEFAULT 0 CHECK ("isSystem" IN (0, 1)),
  "isActive" INTEGER NOT NULL DEFAULT 1 CHECK ("isActive" IN (0, 1))
) STRICT;

CREATE TABLE "Permission" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "key" TEXT NOT NULL UNIQUE,
  "description" TEXT NOT NULL,
  "group" TEXT NOT NULL
) STRICT;

CREATE TABLE "UserRole" (
  "seq" INTEGER PRIMARY KEY,
  "userId" TEXT NOT NULL REFERENCES "User" ("id"),
  "roleId" TEXT NOT NULL REFERENCES "Role" ("id"),
  "assignedByUserId" TEXT REFERENCES "User" ("id"),
  UNIQUE ("userId", "roleId")
) STRICT;

CREATE TABLE "RolePermission" (
  "seq" INTEGER PRIMARY KEY,
  "roleId" TEXT NOT NULL REFERENCES "Role" ("id"),
  "permissionId" TEXT NOT NULL REFERENCES "Permission" ("id"),
  "assignedByUserId" TEXT REFERENCES "User" ("id"),
  UNIQUE ("roleId", "permissionId")
) STRICT;

CREATE TABLE "AuthSession" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "userId" TEXT NOT NULL REFERENCES "User" ("id"),
  "tokenHash" TEXT NOT NULL UNIQUE,
  "deviceLabel" TEXT NOT NULL,
  "expiresAt" TEXT NOT NULL,
  "revokedAt" TEXT,
  "lastUsedAt" TEXT
) STRICT;
CREATE INDEX "AuthSession_userId_idx" ON "AuthSession" ("userId");

CREATE TABLE "AuditLog" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "actorUserId" TEXT REFERENCES "User" ("id"),
  "action" TEXT NOT NULL,
  "entity" TEXT NOT NULL,
  "entityId" TEXT,
  "oldValueJson" TEXT,
  "newValueJson" TEXT,
  "metadataJson" TEXT,
  "createdAt" TEXT NOT NULL
) STRICT;
CREATE INDEX "AuditLog_createdAt_idx" ON "AuditLog" ("createdAt");
CREATE INDEX "AuditLog_entity_createdAt_idx" ON "AuditLog" ("entity", "createdAt");
