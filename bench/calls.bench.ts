/** From the microphone's frame through the relay to the loudspeaker, against the 80 ms that a player gathers. */
import { FAKE_DEVICES } from '../e2e/support/soundProbe';
import { groupsOf } from '../server/groups/groups';
import { openOffice, type TestOffice } from '../server/testing/office';
import { TypeuEnum } from '../src/im/connection/protocol';
import { type Measure, median } from './measure';
import { addModule, withBrowser } from './page';

/**
 * The limit for every mouth-to-ear figure, so 1.5 times it allows a median of 120 ms.
 */
const PRE_BUFFER = 80;
const CALLS = [
  { what: 'two people', people: 2, stall: 0 },
  { what: 'four people', people: 4, stall: 0 },
  { what: 'three seconds after a stall of 500 ms', people: 2, stall: 500 },
];

export async function run(): Promise<Measure[]> {
  const office = await openOffice({ webRoot: 'public' });
  const measures: Measure[] = [];
  await withBrowser(
    async page => {
      // The app itself is not opened. This page only gives the callers a document of the server's
      // origin to run in.
      await page.goto(`${office.service.httpUrl}/pcm-worklet.js`);
      const callers = await addModule<typeof import('./callers')>(page, 'bench/callers.ts');
      for (const { what, people, stall } of CALLS) {
        const { delays, sent, received } = await callers('talk', await meet(office, people), {
          stall,
        });
        // No click at all must not pass for no delay.
        const value = median(delays) || Number.POSITIVE_INFINITY;
        // `sent` rises once per microphone frame, however many sockets pass it on, and `received`
        // rises at the second person only. Of 1,000 frames sent, 990 must arrive.
        measures.push(
          { what: `mouth to ear, ${what}`, value, limit: PRE_BUFFER, unit: 'ms', atMost: 1.5 },
          { what: `arrived, ${what}`, value: received, limit: sent, unit: 'frames', atLeast: 0.99 },
        );
      }
    },
    [...FAKE_DEVICES, '--autoplay-policy=no-user-gesture-required'],
  );
  await office.service.stop();
  return measures;
}

/** Places a call that everybody answers. Resolves with their addresses of the relay. */
async function meet({ service, ids, phone, token }: TestOffice, people: number) {
  const [callerId, ...others] = ids;
  // For four people these are the three ids after the caller's.
  const calleeIds = others.slice(0, people - 1);
  const groups = groupsOf(service.context);
  const groupId = groups.create('通话', callerId);
  for (const id of ids) groups.addMember(groupId, id);
  const callId = crypto.randomUUID();
  const caller = await phone(callerId);
  for (const calleeId of calleeIds) {
    const callee = await phone(calleeId);
    // Each callee gets an invitation of their own that names all callees, and accepts before the
    // next is invited. So everybody is in the call before an address is handed out.
    await caller.ask(TypeuEnum.CALL_INVITE, {
      callId,
      callMode: 'group',
      groupId,
      calleeIds,
      calleeId,
    });
    await callee.ask(TypeuEnum.CALL_ACCEPT, { callId });
  }
  // Only the first "http" is replaced, which turns http into ws and https into wss.
  const relay = `${service.httpUrl.replace('http', 'ws')}/voice/call/${callId}`;
  // The order matters: `talk` lets the first address speak and measures at the second.
  return Promise.all(
    [callerId, ...calleeIds].map(async id => `${relay}?userId=${id}&token=${await token(id)}`),
  );
}
