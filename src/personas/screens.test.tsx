/** The screens against a server that is slow, fails, or says what the local one never does. */
import { QueryClientProvider } from '@tanstack/react-query';
import { act, render, screen, userEvent, waitFor } from '@testing-library/react-native';
import { type ReactElement, useState } from 'react';
import { Text } from 'react-native';
import { CloudApiError, http } from '../auth/http/http';
import { HttpError, NoReplyError } from '../auth/http/restClient';
import { queryClient } from '../core/query/queryClient';
import { type PickedPhoto, pickSquarePhoto } from '../media/pick/pick';
import { uploadAvatar } from '../media/upload/avatar';
import { showAlert } from '../platform/dialogs/alert';
import { openUrl } from '../platform/sharing/openUrl';
import { AssistantFormScreen } from './assistants/AssistantFormScreen';
import { AssistantMemoryScreen } from './assistants/AssistantMemoryScreen';
import { AssistantTaskDetailScreen } from './assistants/AssistantTaskDetailScreen';
import { PersonaEditScreen } from './character/PersonaFormScreens';
import { TagInput } from './character/TagInput';
import { UserPersonaScreen } from './character/UserPersonaScreen';

const mockNavigation = { goBack: jest.fn() };
jest.mock('@react-navigation/native', () => ({
  useNavigation: () => mockNavigation,
  useFocusEffect() {},
}));
jest.mock('../media/pick/pick', () => ({ pickSquarePhoto: jest.fn() }));
jest.mock('../media/upload/avatar', () => ({ uploadAvatar: jest.fn() }));
jest.mock('../platform/dialogs/alert', () => ({ showAlert: jest.fn() }));
jest.mock('../platform/sharing/openUrl', () => ({ openUrl: jest.fn() }));

let replies: Record<string, unknown>;
const get = jest.spyOn(http, 'get').mockImplementation(async url => {
  if (replies[url] instanceof Error) throw replies[url];
  return replies[url];
});
const post = jest.spyOn(http, 'post').mockResolvedValue(null);
const remove = jest.spyOn(http, 'delete').mockResolvedValue(null);
jest.spyOn(console, 'warn').mockImplementation();

afterEach(() => {
  jest.useRealTimers();
  jest.clearAllMocks();
  queryClient.clear();
});

function open(page: ReactElement, given: typeof replies) {
  replies = given;
  return render(<QueryClientProvider client={queryClient}>{page}</QueryClientProvider>);
}
const press = async (name: string | RegExp) =>
  userEvent.press(await screen.findByRole('button', { name }));

const DEVICES = {
  '/agent/remote/devices': [
    { deviceId: 'old', name: '旧电脑', kestoReady: false },
    { deviceId: 'new', name: '新电脑', kestoReady: true },
  ],
};

test.each([
  ['no profile', null, '保存个人信息'],
  ['a refusal', new CloudApiError('000404'), '保存个人信息'],
  ['status 404', new HttpError(404, ''), '保存个人信息'],
  ['status 502', new HttpError(502, ''), '加载失败'],
  ['no answer', new NoReplyError('timeout'), '加载失败'],
])('the own profile after %s', async (_, reply, shown) => {
  await open(<UserPersonaScreen />, { '/persona/user-profile': reply });
  expect(await screen.findByText(shown)).toBeOnTheScreen();
});

test('the own profile shows at once as last seen, and takes what another phone has saved since', async () => {
  const profile = { name: '张伟', occupation: '工程师' };
  const { unmount } = await open(<UserPersonaScreen />, { '/persona/user-profile': profile });
  await screen.findByDisplayValue('工程师');
  await unmount();

  const newest = Promise.withResolvers();
  await open(<UserPersonaScreen />, { '/persona/user-profile': newest.promise });
  expect(screen.getByDisplayValue('工程师')).toBeOnTheScreen();
  await userEvent.type(screen.getByLabelText('你的名称 *'), '博士');
  await press('保存个人信息');
  await act(async () => newest.resolve({ ...profile, occupation: '架构师' }));
  expect(post.mock.lastCall?.[1]).toMatchObject({ name: '张伟博士', occupation: '架构师' });

  replies['/persona/user-profile'] = { ...profile, userProfileWork: '带团队' };
  await userEvent.type(screen.getByLabelText('所在地'), '上海');
  await press('保存个人信息');
  expect(post.mock.lastCall?.[1]).toMatchObject({
    name: '张伟博士',
    userProfile: { location: '上海', work: '带团队' },
  });
});

test('a persona keeps what the server has read in its novel while it was edited', async () => {
  const persona = { id: 7, name: '黛玉' };
  await open(<PersonaEditScreen personaId="7" />, { '/persona/7': persona });
  await userEvent.type(await screen.findByLabelText('简介'), '爱读诗');
  replies['/persona/7'] = { ...persona, description: '小说人物', skills: '["写诗"]' };
  await press('保存修改');
  expect(post.mock.lastCall?.[1]).toMatchObject({ description: '爱读诗', skills: ['写诗'] });
});

test('an assistant can be saved only once it has loaded, and keeps what the form cannot show', async () => {
  const failed = { ...DEVICES, '/persona/7': new NoReplyError('timeout') };
  await open(<AssistantFormScreen personaId="7" />, failed);
  await screen.findByText('加载失败');
  expect(screen.queryByText('保存修改')).toBeNull();

  const assistant = { id: 7, name: ' 助理 ', permissionPreset: 'root' };
  replies['/persona/7'] = assistant;
  await press('重试');
  await screen.findByText('旧电脑（未就绪）');
  // Meanwhile, on another phone.
  replies['/persona/7'] = { ...assistant, memoryEnabled: false };
  await press('保存修改');
  expect(post).toHaveBeenCalledWith('/persona/7/update', {
    type: 'assistant',
    name: '助理',
    description: '',
    avatar: '',
    instructions: '',
    permissionPreset: 'root',
    memoryEnabled: false,
    agentFailover: true,
  });
});

test('a new assistant gets the first ready computer, and its late success closes no other screen', async () => {
  const saved = Promise.withResolvers();
  post.mockReturnValueOnce(saved.promise);
  await open(<AssistantFormScreen />, DEVICES);
  await screen.findByText('新电脑');
  await userEvent.type(screen.getByLabelText('名称'), '助理');
  await press('创建 AI 助手');
  expect(post.mock.lastCall?.[1]).toMatchObject({ agentDeviceId: 'new' });
  await screen.rerender(<TagInput label="别处" tags={[]} onChange={() => {}} />);
  await act(async () => saved.resolve(null));
  expect(mockNavigation.goBack).not.toHaveBeenCalled();
});

test('a form is saved with the picture that was picked last, however slowly it goes out', async () => {
  const picked = Promise.withResolvers<PickedPhoto>();
  const uploaded = Promise.withResolvers<string>();
  jest.mocked(pickSquarePhoto).mockReturnValueOnce(picked.promise);
  jest.mocked(uploadAvatar).mockReturnValueOnce(uploaded.promise);
  const assistant = { id: 7, name: '助理', avatar: 'file:///old.png' };
  await open(<AssistantFormScreen personaId="7" />, { ...DEVICES, '/persona/7': assistant });
  await press('更换头像');
  await press('保存修改');
  const photo = { uri: 'file:///new.png', fileName: '', width: 400, height: 400 };
  await act(async () => picked.resolve({ kind: 'image', ...photo }));
  await press('保存修改');
  expect(post).not.toHaveBeenCalled();
  await act(async () => uploaded.resolve('file:///sent.png'));
  await press('保存修改');
  expect(post.mock.lastCall?.[1]).toMatchObject({ avatar: 'file:///sent.png' });
});

test('a task is followed while it is active, and no reload takes the typed answer', async () => {
  jest.useFakeTimers();
  const path = '/assistant/tasks/9';
  const events = [{ id: 1, type: 'question', detailJson: '{"questionId":"q"}' }];
  const pass = (time: number) => act(() => jest.advanceTimersByTimeAsync(time));
  await open(<AssistantTaskDetailScreen taskId="9" />, {
    [path]: { task: { status: 'waiting_input' }, events },
  });
  await userEvent.type(await screen.findByLabelText('你的回答'), '给团队');
  replies[path] = new NoReplyError('timeout');
  await pass(3_000);
  post.mockRejectedValueOnce(new NoReplyError('timeout'));
  await press('发送回答');
  expect(showAlert).toHaveBeenLastCalledWith('回答失败', '请稍后重试');
  expect(screen.getByLabelText('你的回答')).toHaveDisplayValue('给团队');

  const artifacts = [{ id: 1, name: '结果.md', size: 0, ossUrl: 'javascript:alert(1)' }];
  replies[path] = { task: { status: 'completed' }, artifacts };
  await pass(3_000);
  await screen.findByText('已完成');
  get.mockClear();
  await pass(10_000);
  expect(get).not.toHaveBeenCalled();
  await press(/结果\.md/);
  expect(openUrl).not.toHaveBeenCalled();
});

test('deleting a memory leaves the other one with its id', async () => {
  await open(<AssistantMemoryScreen personaId="7" />, {
    '/assistant/7/memories': [
      { id: 1, source: 'short', content: '爱喝茶' },
      { id: 1, source: 'long', content: '写过周报' },
    ],
  });
  await userEvent.longPress(await screen.findByText('爱喝茶'));
  await act(async () => jest.mocked(showAlert).mock.lastCall?.[2]?.[1]?.onPress?.());
  await waitFor(() => expect(screen.queryByText('爱喝茶')).toBeNull());
  expect(remove).toHaveBeenCalledWith('/assistant/7/memories/1', { params: { source: 'short' } });
  expect(screen.getByText('写过周报')).toBeOnTheScreen();
});

function Tags() {
  const [tags, setTags] = useState(['爬山', '爬山']);
  return (
    <>
      <TagInput label="爱好" tags={tags} presetTags={['阅读', '音乐']} onChange={setTags} />
      <Text>{tags.join('、')}</Text>
    </>
  );
}

test('a tag is added once, also without a press on "+", and a tap removes every equal one', async () => {
  await open(<Tags />, {});
  const field = screen.getByPlaceholderText('添加自定义...');
  await userEvent.type(field, ' 阅读 ', { submitEditing: true });
  await userEvent.type(field, '阅读', { submitEditing: true });
  expect(screen.getByRole('button', { name: '阅读', selected: true })).toBeOnTheScreen();
  expect(field).toHaveDisplayValue('阅读');
  await userEvent.clear(field);
  await userEvent.type(field, '音乐');
  await press('音乐');
  expect(screen.getByRole('button', { name: '音乐', selected: true })).toBeOnTheScreen();
  await userEvent.type(field, '骑车');
  await press('爬山');
  expect(screen.getByText('阅读、音乐、骑车')).toBeOnTheScreen();
});
