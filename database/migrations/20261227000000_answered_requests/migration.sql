-- What a request that moved money or goods was answered, under the key that the screen gave it (its id). A request
-- that is sent again after a lost answer is answered from here.
CREATE TABLE "AnsweredRequest" (
  "seq" INTEGER PRIMARY KEY,
  "id" TEXT NOT NULL UNIQUE,
  "userId" TEXT NOT NULL,
  "channel" TEXT NOT NULL,
  "contentHash" TEXT NOT NULL,
  "answer" TEXT NOT NULL,
  "createdAt" TEXT NOT NULL
) STRICT;

CREATE INDEX "AnsweredRequest_createdAt_idx" ON "AnsweredRequest" ("createdAt");
