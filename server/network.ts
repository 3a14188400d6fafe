import { networkInterfaces } from 'node:os';

export const EVERY_ADDRESS = '0.0.0.0';

/** Under which addresses other machines reach a service that listens on `host`; perhaps none. */
export const addressesInNetwork = (host: string): string[] =>
  Object.values(networkInterfaces())
    .flatMap(addresses => addresses ?? [])
    .filter(({ family, internal }) => family === 'IPv4' && !internal)
    .map(({ address }) => address)
    .filter(address => host === EVERY_ADDRESS || host === address);
