/** Robots through which other systems write into a group. */
import { queryOptions } from '@tanstack/react-query';
import { http } from '../../auth/http/http';
import { getCurrentConfig } from '../../core/config';
import { logAndThrow } from '../../core/log';
import { path } from '../../core/path';
import { queryClient } from '../../core/query/queryClient';
import { asFields, asList, asNumber, asText, asTexts } from '../../core/read';

export type GroupWebhook = ReturnType<typeof readWebhook>;

export const webhooksQuery = (groupId: string) =>
  queryOptions({
    queryKey: ['webhooks', groupId],
    queryFn: () => getWebhookList(groupId).catch(logAndThrow('[WebhookList] Load error:')),
    staleTime: 0,
  });

export const getWebhookList = async (groupId: string) =>
  asList(await http.get(path`/group/${groupId}/webhooks`)).map(readWebhook);

// Each change also reaches the list that the screens show.

export async function createWebhook(groupId: string, name: string, avatar?: string) {
  const created = readWebhook(await http.post(path`/group/${groupId}/webhooks`, { name, avatar }));
  changeList(groupId, robots => [...robots.filter(({ id }) => id !== created.id), created]);
  return created;
}

export async function updateWebhook(
  groupId: string,
  id: string,
  looks: { name: string; avatar?: string },
) {
  await http.put(path`/group/${groupId}/webhooks/${id}`, looks);
  changeOne(groupId, id, { name: looks.name, avatar: looks.avatar ?? '' });
}

export async function updateWebhookStatus(groupId: string, id: string, status: 0 | 1) {
  await http.put(path`/group/${groupId}/webhooks/${id}/status`, { status });
  changeOne(groupId, id, { isEnabled: status === 1 });
}

export async function resetToken(groupId: string, id: string) {
  const token = asText(await http.put(path`/group/${groupId}/webhooks/${id}/token`)) ?? '';
  changeOne(groupId, id, { token });
  return token;
}

export async function deleteWebhook(groupId: string, id: string) {
  await http.delete(path`/group/${groupId}/webhooks/${id}`);
  changeList(groupId, robots => robots.filter(robot => robot.id !== id));
}

export const webhookUrl = (token: string) => getCurrentConfig().apiUrl + path`/webhook/${token}`;

/** The fingerprint stands outside of the single quotes, so that the shell makes a new one each time. */
export const sampleCommand = (url: string) =>
  [
    `curl -X POST '${url.replaceAll("'", '%27')}' \\`,
    `  -H 'Content-Type: application/json' \\`,
    `  -d '{"fingerPrint":"'"$(uuidgen)"'","msgType":0,"msgContent":"测试消息"}'`,
  ].join('\n');

const readWebhook = (value: unknown) => ({
  ...asTexts(value, 'id', 'name', 'avatar', 'token'),
  isEnabled: asNumber(asFields(value).status) === 1,
});

const changeList = (groupId: string, change: (robots: GroupWebhook[]) => GroupWebhook[]) =>
  queryClient.setQueryData(webhooksQuery(groupId).queryKey, robots => robots && change(robots));

const changeOne = (groupId: string, id: string, patch: Partial<GroupWebhook>) =>
  changeList(groupId, robots =>
    robots.map(robot => (robot.id === id ? { ...robot, ...patch } : robot)),
  );
