/** The messages of the sockets for live sound: one byte for the type, then the payload as it is. */
import { parseOrNothing } from '../../core/json';
import { asFields, type Fields } from '../../core/read';

export enum FrameType {
  AUDIO_C2S = 1,
  AUDIO_S2C = 2,
  CONTROL_S2C = 16,
  CONTROL_C2S = 17,
  HEARTBEAT = 255,
}

/** Closing with this code, a server says that another attempt is of no use. */
export const CLOSED_FOR_GOOD = 4000;

export function encode(type: FrameType, payload: Uint8Array = new Uint8Array()) {
  const message = new Uint8Array(1 + payload.length);
  message[0] = type;
  message.set(payload, 1);
  return message;
}

export const encodeControl = (type: FrameType, control: object) =>
  encode(type, new TextEncoder().encode(JSON.stringify(control)));

/** An empty message has no type. */
export const decode = (message: Uint8Array) => ({ type: message[0], payload: message.subarray(1) });

/** What is no JSON object has no fields. */
export const readControl = (payload: Uint8Array): Fields =>
  asFields(parseOrNothing(new TextDecoder().decode(payload)));
