import { networkInterfaces } from 'node:os'

export const BASE_PATH = '/api/pos/sync'
/** The name by which phones know the server. */
export const SERVER_LABEL = 'ORBIPOS'

/** This machine's addresses in the local network, in the system's order. */
export const getLanIps = (): string[] =>
  Object.values(networkInterfaces())
    .flatMap(addresses => addresses ?? [])
    .filter(({ family, internal }) => family === 'IPv4' && !internal)
    .map(({ address }) => address)

/** Where phones find the server. */
export const serverAddress = (port: number): string =>
  `http://${getLanIps()[0] ?? 'localhost'}:${port}${BASE_PATH}`
