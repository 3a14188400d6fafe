import { enterpriseApi } from '../../im/organizations/enterpriseApi';
import { readTenantApp, readWorkbenchConfig } from '../../im/organizations/records';
import { showAlert } from '../../platform/dialogs/alert';
import { addApps, dragTarget, reorderWorkbenchApps, workingCopy } from './arrangement';
import { arrangementSaver } from './arrangementSaver';

jest.mock('../../platform/dialogs/alert');

const LONG_ID = '1790000000000000007';
const apps = [
  { appId: '12', appName: '审批' },
  { appId: 13, appName: '日程' },
  { appId: LONG_ID, appName: '公告' },
].map(readTenantApp);
const stored = readWorkbenchConfig({
  theme: 'blue',
  groups: [
    {
      name: '常用',
      apps: [
        { appId: 12, appName: '旧名字', pinned: true },
        { appId: 99, appName: '已下架' },
      ],
    },
  ],
});
const entries = stored.groups[0]?.apps ?? [];

test('editing begins with today’s names, with what the app doesn’t know, and with a group', () => {
  expect(workingCopy(stored, apps)).toMatchObject({
    theme: 'blue',
    groups: [{ apps: [{ appName: '审批', pinned: true }, { appName: '已下架' }] }],
  });
  expect(workingCopy(readWorkbenchConfig({ groups: null }), apps).groups).toEqual([
    { id: null, name: '默认分组', sortOrder: 0, apps: [] },
  ]);
});

test('applications are added once, in the order of the choice, and no id loses a digit', () => {
  const added = addApps(entries, [LONG_ID, '12', '13'], apps);
  const order = (list: typeof added) => list.map(({ appId, sortOrder }) => [sortOrder, appId]);
  expect(order(added)).toEqual([...[12, 99, LONG_ID, 13].entries()]);
  expect(order(reorderWorkbenchApps(added, 0, 2))).toEqual([...[99, LONG_ID, 12, 13].entries()]);
});

test.each([
  [37, 1],
  [38, 2],
  [-38, 1],
  [-39, 0],
  [900, 2],
  [-900, 0],
])('the second of three rows, dragged by %d, lands at %d', (distance, target) => {
  expect(dragTarget(1, distance / 76, 3)).toBe(target);
});

test('changes follow one another, even a failure, and leave what a colleague has changed', async () => {
  jest.spyOn(enterpriseApi, 'getWorkbenchConfig').mockResolvedValue(stored);
  const first = Promise.withResolvers<unknown>();
  const put = jest.spyOn(enterpriseApi, 'saveWorkbenchConfig');
  put.mockReturnValueOnce(first.promise).mockResolvedValue(null);
  const save = arrangementSaver('1001');

  void save({ displayMode: 'first' });
  await new Promise(resolve => setTimeout(resolve));
  void save({ displayMode: 'second' });
  const last = save({ displayMode: 'third' });
  expect(put.mock.calls).toEqual([[{ ...stored, organizationId: '1001', displayMode: 'first' }]]);

  first.reject(new Error('offline'));
  await last;
  expect(put.mock.calls.slice(1)).toEqual([
    [{ ...stored, organizationId: '1001', displayMode: 'third' }],
  ]);
  expect(showAlert).toHaveBeenCalledWith('保存失败', '请重试');
});

test('what has failed, and what was to wait, goes out once with the next press', async () => {
  jest.spyOn(enterpriseApi, 'getWorkbenchConfig').mockResolvedValue(stored);
  const put = jest.spyOn(enterpriseApi, 'saveWorkbenchConfig').mockReset();
  put.mockRejectedValueOnce(new Error('offline')).mockResolvedValue(null);
  const save = arrangementSaver('1001');
  await save({ displayMode: 'list' });
  await save({ groups: [] }, { now: false });
  expect(put).toHaveBeenCalledTimes(1);
  for (const _ of [1, 2]) await save({});
  const changes = { displayMode: 'list', groups: [] };
  expect(put.mock.calls.slice(1)).toEqual([[{ ...stored, organizationId: '1001', ...changes }]]);
});
