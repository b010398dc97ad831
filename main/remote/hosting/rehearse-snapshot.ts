// Runs in the thread that `snapshotSize` starts.

import { workerData } from 'node:worker_threads'
import { writeSnapshot } from './snapshot.ts'

writeSnapshot(workerData.databasePath, workerData.target)
