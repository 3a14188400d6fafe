import { asFields, asList, type Fields } from '../../../src/core/read';
import { CustomerStatus, friendshipsOf } from '../../friends/friendships';
import { openOffice, type TestOffice } from '../../testing/office';

let office: TestOffice;
let author: string, friend: string, other: string, fourth: string;

beforeEach(async () => {
  office = await openOffice();
  [author, friend, other, fourth] = office.ids;
});
afterEach(() => office.service.stop());

const get = async (userId: string, path: string) =>
  (await office.request(userId, `/circle${path}`)).value;
const list = async (userId: string, path: string) =>
  asList(asFields(await get(userId, path)).data).map(asFields);
const post = (userId: string, path: string, body: Fields = {}) =>
  office.request(userId, `/circle${path}`, body);

const remove = async (userId: string, path: string) =>
  (await office.request(userId, `/circle${path}`, undefined, 'DELETE')).code;

async function publish(visibilityType = 'ALL_FRIENDS', visibilityUserIds: string[] = []) {
  const body = { content: '你好', visibilityType, visibilityUserIds };
  return String((await post(author, '/posts', body)).value);
}

/** One answer when all roads agree. */
async function reaches(userId: string, postId: string): Promise<boolean[]> {
  const isDone = ({ code }: Fields) => code === '000000';
  const roads = [
    (await list(userId, '/feed')).length > 0,
    (await list(userId, `/users/${author}/posts`)).length > 0,
    (await get(userId, `/posts/${postId}`)) !== null,
    isDone(await post(userId, `/posts/${postId}/likes`)),
    isDone(await post(userId, `/posts/${postId}/comments`, { content: '好' })),
  ];
  return [...new Set(roads)];
}

test.each([
  ['ALL_FRIENDS', true, true],
  ['SELECTED', true, false],
  ['EXCLUDED', false, true],
  ['PRIVATE', false, false],
])('%s: the named friend %s, another %s, on every road', async (visibility, named, unnamed) => {
  const postId = await publish(visibility, [friend]);
  expect(await reaches(author, postId)).toEqual([true]);
  expect(await reaches(friend, postId)).toEqual([named]);
  expect(await reaches(other, postId)).toEqual([unnamed]);
});

test('who is parted, blocked or a mere customer loses a post and the news of it', async () => {
  const postId = await publish();
  await post(friend, `/posts/${postId}/comments`, { content: '问' });
  const [comment] = asList(asFields(await get(author, `/posts/${postId}`)).comments).map(asFields);
  const friendships = friendshipsOf(office.service.context);
  friendships.setBlocked(friend, other, true);
  for (const userId of [author, other]) {
    const answer = { content: '答', replyToCommentId: comment?.id };
    await post(userId, `/posts/${postId}/comments`, answer);
  }
  const news = [{ type: 'REPLY', postId, actor: { userId: author } }];
  expect(await list(friend, '/notifications')).toMatchObject(news);

  friendships.part(author, friend);
  friendships.setBlocked(author, other, true);
  friendships.part(author, fourth);
  friendships.befriend(author, fourth, {
    customerStatus: CustomerStatus.customerOnly,
    tenantId: '1',
  });

  for (const id of [friend, other, fourth]) expect(await reaches(id, postId)).toEqual([false]);
  expect(await list(friend, '/notifications')).toEqual([]);
  expect(await get(friend, '/notifications/unread-count')).toBe(0);
});

test('a like counts once; only who wrote something deletes it, and its news goes too', async () => {
  const path = `/posts/${await publish()}`;
  await post(friend, `${path}/likes`);
  await post(friend, `${path}/likes`);
  await post(friend, `${path}/comments`, { content: '说错了' });
  expect(await get(author, '/notifications/unread-count')).toBe(2);
  const [comment] = asList(asFields(await get(author, path)).comments).map(asFields);

  expect(await remove(friend, path)).toBe('000403');
  expect(await remove(other, `/comments/${comment?.id}`)).toBe('000404');
  await remove(friend, `/comments/${comment?.id}`);
  const shown = await get(author, path);
  expect(shown).toMatchObject({ likeCount: 1, commentCount: 0, comments: [{ deleted: true }] });
  expect(JSON.stringify(shown)).not.toContain('说错了');
  expect(await list(author, '/notifications')).toMatchObject([{ type: 'LIKE' }]);
});

test('the posts of a closed account go with it', async () => {
  await post(fourth, '/posts', { content: '再见', visibilityType: 'ALL_FRIENDS' });
  expect(await list(friend, '/feed')).toHaveLength(1);
  await office.request(fourth, '/user/closeUser');
  expect(await list(friend, '/feed')).toEqual([]);
});

test('pages neither repeat nor skip when posts come, or are hidden, in between', async () => {
  const oldest = await publish();
  await publish('PRIVATE');
  await publish();
  const first = asFields(await get(friend, '/feed?limit=1'));
  await publish();
  expect(await get(friend, `/feed?limit=1&cursor=${first.nextCursor}`)).toMatchObject({
    data: [{ id: oldest }],
    hasMore: false,
  });
});

test.each([
  { content: ' ' },
  { visibilityType: 'private' },
  { visibilityType: 'SELECTED' },
  { imageUrls: ['https://a.example/1.jpg'] },
])('%j makes no post', async mistake => {
  const body = { content: '你好', visibilityType: 'ALL_FRIENDS', ...mistake };
  expect((await post(author, '/posts', body)).code).toBe('000400');
});
