/** The exported app with a very large group and a small one. */
import { signIn } from '../e2e/fixtures';
import { groupsOf } from '../server/groups/groups';
import { openOffice, type TestOffice } from '../server/im/testPhone';
import { inTurn, type Measure } from './measure';
import { addModule, exportedApp, withBrowser } from './page';

export async function run(): Promise<Measure[]> {
  const office = await openOffice({ webRoot: exportedApp() });
  const [large, small] = [foundGroup(office, 2_000), foundGroup(office, 20)];
  const times = await withBrowser(async page => {
    await page.goto(office.service.httpUrl);
    await page.getByRole('button', { name: '同意并继续' }).click();
    await signIn(page, '张伟');
    await page.getByRole('button', { name: `${small}会话` }).waitFor();
    const screen = await addModule<typeof import('./screen')>(page, 'bench/screen.ts');

    async function openMembers(name: string): Promise<number> {
      await screen('openChat', name);
      await screen('press', '更多', '群聊名称');
      const time = await screen('press', '群成员', '（我）');
      await screen('press', '返回', '群聊名称');
      await screen('press', '返回', '大家好');
      await screen('leaveChat');
      return time;
    }
    return inTurn(9, { value: () => openMembers(large), limit: () => openMembers(small) });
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

/** Returns its name. */
function foundGroup({ service: { context }, ids: [owner] }: TestOffice, size: number): string {
  const groups = groupsOf(context);
  const name = `${size} 人群`;
  const groupId = groups.create(name, owner);
  groups.addMember(groupId, owner);
  context.im.post({ from: owner, to: { groupId }, content: '大家好' });
  for (let count = 1; count < size; count += 1) groups.addMember(groupId, context.nextId());
  return name;
}
