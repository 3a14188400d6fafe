import { emojiMarker } from '../../core/messages/content';
import { MsgTypeCode } from '../../core/messages/kinds';
import { useFriendStore } from '../../im/people/friendStore';
import { messageDAO, sqliteService } from '../../storage';
import { loadTranscript } from './transcript';

test('a message reads as it does in the chat: with its emoji, without an extra, and recalled if it was', async () => {
  await sqliteService.init();
  const smile = emojiMarker('1f600');
  const said = {
    好的: '好的__MSG_EXT__{"isAi":true}',
    [smile]: smile,
    撤回了一条消息: '发错了',
    '[消息]': '李娜的名片__MSG_EXT__{"customType":11}',
  };
  const kinds = new Map([
    [said.撤回了一条消息, MsgTypeCode.image],
    [said['[消息]'], MsgTypeCode.custom],
  ]);
  await messageDAO.batchInsert(
    Object.values(said).map(content => ({
      finger_print: content,
      msg_from: '9-4',
      msg_to: '10',
      msg_seq: '1',
      msg_type: kinds.get(content) ?? MsgTypeCode.text,
      msg_content: content,
    })),
  );
  await messageDAO.markRecalled('发错了');
  const senderName = '陈建国';
  useFriendStore.setState({
    customers: [{ id: '1', userId: '9', name: senderName, status: 'normal', starMark: 0 }],
  });
  const items = await loadTranscript(Object.values(said));
  expect(items).toMatchObject(
    Object.keys(said).map(content => ({ msgType: 0, content, senderName })),
  );
  await sqliteService.deleteDatabase();
});
