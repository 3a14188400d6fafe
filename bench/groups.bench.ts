/** The exported app with a very large group and a small one. */
import { signIn } from '../e2e/support/fixtures';
import { groupsOf } from '../server/groups/groups';
import { openOffice, type TestOffice } from '../server/testing/office';
import { inTurn, type Measure } from './measure';
import { addModule, exportedApp, withBrowser } from './page';

const LARGE = 2_000;
const SMALL = 20;
/**
 * Used to found a group and to find it on the screen, so both sides must build the name here.
 */
const nameOf = (size: number) => `${size} 人群`;

export async function run(): Promise<Measure[]> {
  const office = await openOffice({ webRoot: exportedApp() });
  for (const size of [LARGE, SMALL]) foundGroup(office, size);
  const times = await withBrowser(async page => {
    await page.goto(office.service.httpUrl);
    await page.getByRole('button', { name: '同意并继续' }).click();
    await signIn(page, '张伟');
    // The small group is founded last, after the large one.
    await page.getByRole('button', { name: `${nameOf(SMALL)}会话` }).waitFor();
    const screen = await addModule<typeof import('./screen')>(page, 'bench/screen.ts');

    // Only the step that opens the member list is timed. The presses before and after it lead
    // there and back to the conversation list, so each round starts from the same place.
    async function openMembers(size: number): Promise<number> {
      await screen('openChat', nameOf(size));
      await screen('press', '更多', '群聊名称');
      // The button's name contains the number of members, so it is found only if the group has
      // exactly `size` of them.
      const time = await screen('press', `群成员 (${size})`, '（我）');
      await screen('press', '返回', '群聊名称');
      await screen('press', '返回', '大家好');
      await screen('leaveChat');
      return time;
    }
    return inTurn(9, { value: () => openMembers(LARGE), limit: () => openMembers(SMALL) });
  });
  await office.service.stop();
  return [
    {
      what: 'opening a list of 2,000 members, against one of 20',
      ...times,
      unit: 'ms',
      atMost: 1.5,
    },
  ];
}

function foundGroup({ service: { context }, ids: [owner] }: TestOffice, size: number): void {
  const groups = groupsOf(context);
  const groupId = groups.create(nameOf(size), owner);
  groups.addMember(groupId, owner);
  context.im.post({ from: owner, to: { groupId }, content: '大家好' });
  // Starts at 1 because the owner is a member already: 19 more make a group of 20. These members
  // are just new ids, and no accounts are created for them here.
  for (let count = 1; count < size; count += 1) groups.addMember(groupId, context.nextId());
}
