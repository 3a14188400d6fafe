/** Misbehaviour on demand: rules are added by tests and asked by the servers. */
import type { ProtocolPacket } from '../../src/im/connection/protocol';

/**
 * Switches for misbehaviour, thrown by tests and by hand. Each rule sees every packet or request
 * and may take it over; rules run in the order they were added and are removed by the returned function.
 */
export interface Faults {
  onPacket(rule: PacketRule): () => void;
  onRequest(rule: RequestRule): () => void;
  /** Cuts what goes out into pieces of these sizes, again and again: also inside a character. */
  split(sizes: number[] | null): void;
  clear(): void;

  /** For the servers: what the first rule that cares says. */
  judgePacket: PacketRule;
  judgeRequest: RequestRule;
  readonly splitSizes: readonly number[] | null;
}

export type PacketRule = (
  packet: ProtocolPacket,
  at: { direction: 'in' | 'out'; userId: string | undefined },
) => 'pass' | 'drop' | 'duplicate' | 'disconnect' | { delay: number } | undefined;

export type RequestRule = (request: {
  method: string;
  path: string;
}) => { status: number; body: unknown } | { delay: number } | undefined;

export function createFaults(): Faults {
  const packetRules = new Set<PacketRule>();
  const requestRules = new Set<RequestRule>();
  let splitSizes: number[] | null = null;

  return {
    onPacket: rule => add(packetRules, rule),
    onRequest: rule => add(requestRules, rule),
    split(sizes) {
      splitSizes = sizes;
    },
    clear() {
      packetRules.clear();
      requestRules.clear();
      splitSizes = null;
    },
    judgePacket: (packet, at) => firstAnswer(packetRules, rule => rule(packet, at)),
    judgeRequest: request => firstAnswer(requestRules, rule => rule(request)),
    get splitSizes() {
      return splitSizes;
    },
  };
}

function add<Rule>(rules: Set<Rule>, rule: Rule): () => void {
  rules.add(rule);
  return () => rules.delete(rule);
}

function firstAnswer<Rule, Answer>(
  rules: ReadonlySet<Rule>,
  ask: (rule: Rule) => Answer | undefined,
): Answer | undefined {
  for (const rule of rules) {
    const answer = ask(rule);
    if (answer !== undefined) return answer;
  }
  return undefined;
}
