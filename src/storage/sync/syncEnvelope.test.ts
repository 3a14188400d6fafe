import { pageOrError, parseSyncEnvelope } from './syncEnvelope';

test('ids and sequences keep every digit, and short ones are text as well', () => {
  const { page } = parseSyncEnvelope(
    `{"value":{"nextSyncSeq":12345678901234567890,"serverSyncSeq":7,"hasMore":false,
      "events":[{"eventType":"MESSAGE_UPSERT","entityKey":"f","payload":
        {"msgSeq":9007199254740993,"groupId":5,"msgType":2,"friendId":1234567890123456789}}]}}`,
  );
  expect(page).toMatchObject({ nextSyncSeq: '12345678901234567890', serverSyncSeq: '7' });
  expect(page?.events[0]?.payload).toEqual({
    msgSeq: '9007199254740993',
    groupId: '5',
    msgType: 2,
    friendId: '1234567890123456789',
  });
});

test.each([
  ['a page without code', { value: { nextSyncSeq: 1 } }, 'page'],
  [
    'a page of a snapshot',
    { code: '000091', value: { nextSyncSeq: 1, fullResyncRequired: true } },
    'page',
  ],
  [
    'a refused cursor without snapshot',
    { code: '000091', value: { nextSyncSeq: 1, fullResyncRequired: false } },
    'server requested full resync without a canonical snapshot',
  ],
  ['a failure with words', { code: '000007', message: '请稍后再试' }, '请稍后再试'],
  ['a failure without words', { code: '000007' }, 'sync failed: 000007'],
  ['success without a page', { code: '000000' }, 'sync failed: 000000'],
  ['a page that leaves the cursor nowhere', { value: { events: [] } }, 'sync failed: 000000'],
])('%s', (_, answer, expected) => {
  const result = pageOrError(parseSyncEnvelope(JSON.stringify(answer)));
  expect(result instanceof Error ? result.message : 'page').toBe(expected);
});
