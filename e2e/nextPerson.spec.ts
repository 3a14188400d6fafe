/** One phone, two people after each other: nothing of the first shows, sounds or is sent. */
import type { Page } from '@playwright/test';
import { button, shown } from './support/controls';
import { openTool, pickWith, plugInDevices } from './support/devices';
import { expect, signIn, test, untilKeptWhole, write } from './support/fixtures';
import { complaintAbout, goHome, openScreen, reachNavigator, signOut } from './support/navigator';
import { seededParams } from './support/seededParams';

/** The screens that show something of the person's own. */
const PERSONAL = `
  ChatRoom ReminderList Search UserProfile FriendRequests EditProfile AccountSecurity GroupInfo
  Favorite Company CustomerList ManageEnterprise CustomerManagement TaskList TaskDetail Schedule
  CloudDocumentHome CloudEditor CloudSharedList Attendance AttendanceSettings AttendanceManagement
  PersonaList UserPersonaEdit AssistantTaskList CircleFeed CircleNotifications`
  .trim()
  .split(/\s+/);

test('the next person sees on a used phone what they see on a new one', async ({
  phoneOf,
  service,
}) => {
  const used = await phoneOf('张伟');
  const seeded = seededParams(service, used);
  await reachNavigator(used);
  await used.clock.install();
  for (const name of PERSONAL) {
    await openScreen(used, name, seeded(name));
    await expect.poll(() => complaintAbout(used), { message: name }).toBeUndefined();
    if (name === 'ChatRoom') await used.getByRole('textbox').fill('还没写完的话');
    await goHome(used);
  }
  await signOut(used);
  await signIn(used, '刘洋');

  const fresh = await phoneOf('刘洋');
  const phones = [used, fresh];
  await Promise.all(phones.map(reachNavigator));
  for (const name of ['MainTabs', ...PERSONAL]) {
    await Promise.all(phones.map(phone => openScreen(phone, name, seeded(name))));
    await expect.poll(() => complaintAbout(used), { message: name }).toBeUndefined();
    const leftOver = async () => [...(await wordsOn(used)).difference(await wordsOn(fresh))];
    await expect.soft.poll(leftOver, { message: name }).toEqual([]);
    await Promise.all(phones.map(goHome));
  }
});

/** Without digits: the two phones' clocks differ. */
const wordsOn = async (phone: Page) =>
  new Set((await phone.locator('#root').ariaSnapshot()).match(/\p{Script=Han}+/gu));

test('what the first person could not send stays unsent, and what comes for them stays silent', async ({
  phoneOf,
  service,
}) => {
  const [used, li] = await Promise.all([phoneOf('张伟'), phoneOf('李娜')]);
  await untilKeptWhole(used, service);
  await reachNavigator(used);
  // 刘洋 is in this group too, so the service would take them from him.
  await button(used, '项目组会话').click();
  await used.context().setOffline(true);
  await write(used, '张伟没发出的话');
  await pickWith(used, '文件', aFile('张伟没发出的.txt'));
  await expect(shown(used, '张伟没发出的.txt')).toBeVisible();
  await signOut(used);
  await used.context().setOffline(false);
  await signIn(used, '刘洋');
  await button(used, '项目组会话').click();
  const sounds = await countSounds(used);

  await plugInDevices(li);
  await button(li, '张伟会话').click();
  await write(li, '只说给张伟的话');
  await openTool(li, '通话');
  await button(li, '语音通话').click();
  await expect(li.getByRole('group', { name: '语音通话结果' })).toBeVisible();
  await button(li, '返回').click();

  // These take the same roads, so whatever was still to come has come before them.
  await write(used, '刘洋的话');
  await pickWith(used, '文件', aFile('刘洋的.txt'));
  await button(li, '项目组会话').click();
  await expect(shown(li, '刘洋的.txt')).toBeVisible();
  await expect(shown(li, '刘洋的话')).toBeVisible();
  for (const phone of [li, used]) await expect(shown(phone, /张伟没发出的/)).toHaveCount(0);
  await button(used, '返回').click();
  await expect(shown(used, /只说给张伟|语音通话/)).toHaveCount(0);
  expect(await sounds()).toBe(0);

  await button(li, '返回').click();
  await button(li, '刘洋会话').click();
  await write(li, '说给刘洋的话');
  await expect.poll(sounds).toBe(1);
});

const aFile = (name: string) => ({ name, mimeType: 'text/plain', buffer: Buffer.from(name) });

async function countSounds(phone: Page): Promise<() => Promise<number>> {
  const played = await phone.evaluateHandle(() => {
    const sounds: string[] = [];
    HTMLMediaElement.prototype.play = async function () {
      sounds.push(this.src);
    };
    return sounds;
  });
  return () => played.evaluate(sounds => sounds.length);
}
