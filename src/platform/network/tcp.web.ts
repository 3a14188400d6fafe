import { connectThroughRelay } from './relay.web';
import type { ConnectTcp } from './tcp.types';

export const connectTcp: ConnectTcp = ({ host, port, tls, tlsCheckValidity }, handlers) => {
  const query = new URLSearchParams({
    host,
    port: String(port),
    ...(tls && { tls: tlsCheckValidity ? 'checked' : 'unchecked' }),
  });
  return connectThroughRelay(`/tcp?${query}`, handlers);
};
