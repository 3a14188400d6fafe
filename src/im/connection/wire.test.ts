import { CommandType, type ProtocolPacket } from './protocol';
import { encodePacket, FrameTooLargeError, packetDecoder } from './wire';

const packets: ProtocolPacket[] = [
  { type: CommandType.HEARTBEAT },
  { type: CommandType.COMMON_DATA, dataContent: '你好👋', fp: 'a', QoS: true },
  { type: CommandType.COMMON_DATA, dataContent: '长'.repeat(3000), from: '9007199254740993001' },
];

test.each([1, 2, 3, 7, 4096, 100_000])('packets arrive whole in pieces of %i bytes', size => {
  const stream = Buffer.concat(packets.map(encodePacket));
  const received: ProtocolPacket[] = [];
  const decoder = packetDecoder(packet => received.push(packet));
  for (let at = 0; at < stream.length; at += size) decoder.feed(stream.subarray(at, at + size));
  expect(received).toEqual(packets);
});

test('a length that no packet has ends the connection instead of filling the memory', () => {
  const decoder = packetDecoder(() => {});
  expect(() => decoder.feed(new Uint8Array([255, 0, 0, 0]))).toThrow(FrameTooLargeError);
});
