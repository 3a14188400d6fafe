import { act, renderHook } from '@testing-library/react-native';
import { useAuthStore } from '../../auth/authStore';
import { CloudApiError } from '../../auth/http/http';
import { userApi } from '../../auth/userApi';
import { useFriendStore } from '../../im/people/friendStore';
import { friendDAO, sqliteService } from '../../storage';
import { type MeetMatch, meetApi } from './meetApi';
import { saveMeetProfile } from './meetProfile';
import { recordFriend } from './recordFriend';
import { useMeet } from './useMeet';

const STORED = { gender: 'male', birthday: '1990-01-01' };
const rematch = jest.spyOn(meetApi, 'rematch');
const poll = jest.spyOn(meetApi, 'getMatchStatus');
const pass = (milliseconds: number) => act(() => jest.advanceTimersByTimeAsync(milliseconds));

beforeEach(() => {
  jest.clearAllMocks();
  jest.spyOn(console, 'debug').mockImplementation();
  useAuthStore.setState({ user: { id: 'me' } });
  useFriendStore.getState().clear();
  jest.spyOn(userApi, 'getMeetProfile').mockResolvedValue({ set: true, ...STORED });
});
afterEach(() => jest.useRealTimers());

test('it asks after a pause, polls on through a failure, and drops what comes after closing', async () => {
  jest.useFakeTimers();
  const late = Promise.withResolvers<MeetMatch>();
  rematch.mockResolvedValue({ status: 'waiting', matchId: '7' });
  poll.mockRejectedValueOnce(new Error('offline')).mockReturnValue(late.promise);
  const { unmount } = await renderHook(useMeet);

  await pass(2999);
  expect(rematch).not.toHaveBeenCalled();
  await pass(1);
  await pass(10_000);
  expect(poll.mock.calls).toEqual([['7'], ['7']]);

  await unmount();
  late.resolve({ status: 'matched', peer: { userId: 'ann' } });
  await pass(10_000);
  expect(poll).toHaveBeenCalledTimes(2);
  expect(useFriendStore.getState().friends).toEqual([]);
});

test.each([
  [new CloudApiError('000104'), 'form'],
  [new CloudApiError('000106'), 'limit'],
  [new Error('offline'), 'failed'],
])('%p does not look like waiting', async (error, status) => {
  jest.useFakeTimers();
  rematch.mockRejectedValue(error);
  const { result } = await renderHook(useMeet);
  await pass(3000);
  expect(result.current.phase.status).toBe(status);
});

test('a profile that was stored meanwhile holds over the chosen one', async () => {
  jest.spyOn(userApi, 'updateMeetProfile').mockRejectedValue(new CloudApiError('000105'));
  const chosen = { gender: 'female', birthday: '2000-02-02' };
  expect(await saveMeetProfile(chosen)).toEqual(STORED);
  expect(useAuthStore.getState().user).toMatchObject(STORED);

  // While it can't be read, nothing passes for saved.
  jest.mocked(userApi.getMeetProfile).mockRejectedValue(new Error('offline'));
  await expect(saveMeetProfile(chosen)).rejects.toMatchObject({ code: '000105' });
});

test('a friend who is met by chance keeps their remark and star', async () => {
  await sqliteService.init();
  const kept = { user_id: 'me', friend_id: 'ann', remark: '老同学', star_mark: 1 };
  await friendDAO.insertOrUpdate(kept);
  await recordFriend({ userId: 'ann', nickname: '安' });
  expect(await friendDAO.getFriendByFriendId('me', 'ann')).toMatchObject({ ...kept, name: '安' });
  await sqliteService.deleteDatabase();
});
