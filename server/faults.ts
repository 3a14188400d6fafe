/** Misbehaviour on demand: rules are added by tests and asked by the servers. */
import type { Faults, PacketRule, RequestRule } from './context';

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
