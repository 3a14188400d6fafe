import { groupApi } from '../../im/groups/groupApi';
import { type MatchEvent, startMatching } from './matching';

jest.mock('../../im/groups/groupApi');
const api = jest.mocked(groupApi);

let events: MatchEvent['kind'][];
const start = () => startMatching('1234', ({ kind }) => events.push(kind));

beforeEach(() => {
  jest.useFakeTimers();
  jest.resetAllMocks();
  events = [];
  api.faceToFaceJoin.mockResolvedValue({ matchId: 'm' });
  api.faceToFaceCancel.mockResolvedValue();
});
afterEach(() => jest.useRealTimers());

test('a join that is answered after the attempt has ended is cancelled, and never asked about', async () => {
  start()();
  await jest.advanceTimersByTimeAsync(10_000);
  expect(api.faceToFaceCancel.mock.calls).toEqual([['m']]);
  expect(api.faceToFaceStatus).not.toHaveBeenCalled();
  expect(events).toEqual([]);
});

test('a failed question is passed over, and a finished match is not cancelled', async () => {
  api.faceToFaceStatus
    .mockRejectedValueOnce(new Error('offline'))
    .mockResolvedValue({ status: 'created', groupId: '7' });
  const end = start();
  await jest.advanceTimersByTimeAsync(200_000);
  end();
  expect(events).toEqual(['waiting', 'created']);
  expect(api.faceToFaceCancel).not.toHaveBeenCalled();
});

test('after two minutes it gives up, also when somebody was found', async () => {
  api.faceToFaceStatus.mockResolvedValue({ status: 'matched', users: [] });
  start();
  await jest.advanceTimersByTimeAsync(200_000);
  expect(events.at(-1)).toBe('timedOut');
  expect(api.faceToFaceCancel).toHaveBeenCalledTimes(1);
  expect(jest.getTimerCount()).toBe(0);
});
