import { QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import { createElement, type ReactNode } from 'react';
import { growth } from '../../test/growth';
import { travelTo } from '../../test/zone';
import { useAuthStore } from '../auth/authStore';
import { syncEmitter } from '../core/events';
import { queryClient } from '../core/query/queryClient';
import { profileQuery } from '../im/people/friendApi';
import { friendDAO, messageDAO, type NewMessage, sessionDAO, sqliteService } from '../storage';
import { findInConversation } from './conversation/findInConversation';
import { findHits, keyOfHit } from './findHits';
import { excerpt, splitAtKeyword } from './highlight';
import type { MessageHit } from './hits';
import { useHits } from './useHits';
import { useNamed } from './useNamed';

jest.mock('../core/query/useRefetchOnFocus', () => ({ useRefetchOnFocus: () => {} }));

test('a keyword is marked where it stands literally, in any letter case', () => {
  expect(splitAtKeyword('A.b axb a.B', 'a.b')).toEqual(['', 'A.b', ' axb ', 'a.B', '']);
  expect(splitAtKeyword('c:\\(1)', '\\(')).toEqual(['c:', '\\(', '1)']);
});

test('a row shows the keyword of a long message', () => {
  expect(excerpt(`${'前'.repeat(100)}\n合同后`, '合同')).toBe(`…${'前'.repeat(11)} 合同后`);
});

test('blanks without end do not hold up the list of hits', () => {
  expect(growth(' ', 40_000, text => excerpt(text, '合同'))).toBeLessThan(1.5);
});

const aMessage = (finger_print: string, fields: Partial<NewMessage>): NewMessage => ({
  msg_from: '2-4',
  msg_to: '1',
  combine_id: '1-2',
  msg_seq: finger_print,
  msg_type: 0,
  finger_print,
  local_status: 1,
  send_time: '2025-03-04 23:05:00',
  ...fields,
});

const wrapper = ({ children }: { children: ReactNode }) =>
  createElement(QueryClientProvider, { client: queryClient }, children);

beforeEach(async () => {
  travelTo('Asia/Shanghai');
  await sqliteService.init();
  useAuthStore.setState({ user: { id: '1', username: '1' } });
});
afterEach(() => sqliteService.deleteDatabase());

test('a hit names people and says what the list would, and knows its chat', async () => {
  const session = { user_id: '1', content: '' };
  await sessionDAO.batchInsertOrUpdate([
    { ...session, id: '1', friend_id: '2', nickname: '李娜' },
    // It was left.
    { ...session, id: '2', group_id: '9', nickname: '项目组', status: 0 },
  ]);
  await messageDAO.batchInsert([
    aMessage('1', { msg_from: '1-4', msg_to: '2-1', msg_content: '**合同**到了', msg_type: 11 }),
    aMessage('2', { msg_content: '{"url":"https://a.cn/1","name":"合同.pdf"}', msg_type: 7 }),
    aMessage('3', { msg_content: 'https://a.cn/合同.doc?x=1', msg_type: 7 }),
    aMessage('4', { msg_from: '3', group_id: '9', msg_content: '合同呢' }),
    // Not every server names the receiver beside the key.
    aMessage('5', { msg_from: '1', msg_to: '', msg_content: '合同好了' }),
  ]);

  const filters = { sort: 'time_asc' } as const;
  const { data } = await findHits({ keyword: '合同', category: 'message', filters });
  const withLina = { sessionId: '2', name: '李娜', isGroup: false };
  const inGroup = { sessionId: '9', name: '项目组', isGroup: true };
  expect(data).toMatchObject([
    { senderName: '我', text: '合同到了', time: '03-04 23:05', conversation: withLina },
    { senderName: '李娜', text: '[文件]合同.pdf', conversation: withLina },
    { text: '[文件]合同.doc' },
    { senderName: '群成员', text: '合同呢', conversation: inGroup },
    { senderName: '我', text: '合同好了', conversation: withLina },
  ]);
});

test('a chat with somebody who is no friend any more is found by their name', async () => {
  queryClient.setQueryData(profileQuery('2').queryKey, { nickname: '李娜' });
  await messageDAO.batchInsert([
    aMessage('1', { msg_content: '合同呢' }),
    aMessage('2', { msg_from: '1-4', msg_to: '2-1', msg_content: '合同到了' }),
  ]);
  const filters = { sort: 'time_asc' } as const;
  const { data } = await findHits({ keyword: '合同', category: 'message', filters });
  const { result } = await renderHook(() => (data as MessageHit[]).map(useNamed), { wrapper });
  const conversation = { sessionId: '2', name: '李娜', isGroup: false };
  expect(result.current).toMatchObject([
    { senderName: '李娜', conversation },
    { senderName: '我', conversation },
  ]);
});

test('a friend without a name, found by the phone number, goes by the id', async () => {
  await friendDAO.insertOrUpdate({ user_id: '1', friend_id: '2', nickname: ' ', phone: '138' });
  const { data } = await findHits({ keyword: '138', category: 'contact', filters: {} });
  expect(data).toMatchObject([{ id: '2', name: '2' }]);
});

test('abroad, a day has the messages that are dated so there', async () => {
  travelTo('America/Los_Angeles');
  await messageDAO.batchInsert([
    aMessage('1', { msg_content: '一', send_time: '2025-03-04 15:59:59' }),
    aMessage('2', { msg_content: '二', send_time: '2025-03-04 16:00:00' }),
    aMessage('3', { msg_content: '三', send_time: '2025-03-05 15:59:59' }),
    aMessage('4', { msg_content: '四', send_time: '2025-03-05 16:00:00' }),
  ]);
  const scope = { sessionId: '2', sessionName: '李娜', isGroup: false };
  const find = async (text: string) => {
    const { data } = await findInConversation({ scope, by: 'date', text }, 1);
    return data.map(hit => `${hit.text} ${hit.time}`);
  };
  expect(await find('2025-03-04')).toEqual(['二 03-04 00:00', '三 03-04 23:59']);
  expect(await find('2025-03-04 23')).toEqual(['三 03-04 23:59']);
  expect(await find('2025-03')).toHaveLength(4);
  expect(await find('2025-02-30')).toEqual([]);
  expect(await find('昨天')).toEqual([]);
});

test('what is recalled leaves a search that shows it', async () => {
  await messageDAO.batchInsert(['1', '2'].map(id => aMessage(id, { msg_content: `合同 ${id}` })));
  const request = { keyword: '合同', category: 'message', filters: {} } as const;
  const { result } = await renderHook(() => useHits(['results'], () => findHits(request)), {
    wrapper,
  });
  const shown = () => result.current.data?.pages[0]?.data.map(keyOfHit);
  await waitFor(() => expect(shown()).toEqual(['message 2', 'message 1']));

  await messageDAO.markRecalled('2');
  await act(async () => syncEmitter.emit('messagesChanged'));
  await waitFor(() => expect(shown()).toEqual(['message 1']));
});
