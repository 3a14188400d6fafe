/** The service listens for the page, on its loopback: only other pages of it can come. */
import { connectThroughRelay, openRelay } from './relay.web';
import type { IncomingHandlers, ListenerHandlers, ListenTcp } from './tcpServer.types';

type Notice = { host: string; port: number } | { id: string; address: string };

export const listenTcp: ListenTcp = async (_port, { onConnection, onError, identify }) => {
  const notices = openRelay(`/tcp/listen?${new URLSearchParams(await identify())}`);
  return new Promise((resolve, reject) => {
    let report: (error: Error) => void = reject;
    const close = () => {
      notices.onclose = null;
      notices.close(1000);
    };
    notices.onclose = ({ reason }) => report(new Error(reason || 'ECONNRESET'));
    notices.onmessage = ({ data }) => {
      const notice: Notice = JSON.parse(data);
      if ('id' in notice) return accept(notice.id, notice.address, onConnection);
      report = onError;
      resolve({ ...notice, close });
    };
  });
};

function accept(id: string, address: string, onConnection: ListenerHandlers['onConnection']): void {
  let handlers: IncomingHandlers | undefined;
  const socket = connectThroughRelay(`/tcp/accept?id=${id}`, {
    onConnect() {
      // A WebSocket sends what it holds before it closes.
      handlers = onConnection({ ...socket, address, end: socket.destroy });
    },
    onData: chunk => handlers?.onData(chunk),
    onError: error => handlers?.onError(error),
    onClose: () => handlers?.onClose(),
  });
}
