/*
 * Measures how many packets per second go to an echoing server on this machine and back, over
 * whichever TCP implementation is passed in. Connecting starts the clock and sends the first 256.
 * From then on each packet that returns releases the next, until 50,000 are sent, and the last one
 * back ends the run.
 */
import { CommandType } from '../src/im/connection/protocol';
import { encodePacket, packetDecoder } from '../src/im/connection/wire';
import type { ConnectTcp } from '../src/platform/network/tcp.types';

const PACKETS = 50_000;
const UNDER_WAY = 256;

/** Packets of a chat message's size per second, while 256 are under way. */
export function echoPackets(connectTcp: ConnectTcp, port: number): Promise<number> {
  const packet = {
    type: CommandType.COMMON_DATA,
    fp: 'f'.repeat(36),
    dataContent: '澄'.repeat(80),
  };
  return new Promise((resolve, reject) => {
    let [sent, received, start] = [0, 0, 0];
    const send = () => {
      sent += 1;
      socket.write(encodePacket(packet));
    };
    const decoder = packetDecoder(() => {
      received += 1;
      if (sent < PACKETS) send();
      if (received < PACKETS) return;
      socket.destroy();
      resolve((PACKETS * 1000) / (performance.now() - start));
    });
    const socket = connectTcp(
      { host: '127.0.0.1', port, tls: false, tlsCheckValidity: true },
      {
        onConnect() {
          start = performance.now();
          for (let count = 0; count < UNDER_WAY; count += 1) send();
        },
        onData: chunk => decoder.feed(chunk),
        onError: reject,
        // Matters only while packets are missing, since a resolved promise ignores a later
        // rejection.
        onClose: () => reject(new Error('closed')),
      },
    );
  });
}
