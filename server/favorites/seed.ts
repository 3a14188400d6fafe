/** The first person has kept something of nearly every type. */

import { generateCombineId } from '../../src/core/ids';
import { emojiMarker, type MessageBody } from '../../src/core/messages/content';
import { mapMsgTypeToType } from '../../src/core/messages/kinds';
import { HOUR } from '../../src/core/time/durations';
import { favoriteOfMessage } from '../../src/im/favorites/favoriteContent';
import type { Account, Context } from '../context';
import { attachment } from '../im/seed/seedAttachments';
import { createFavorites } from './favorites';

const RELEASE_NOTE = {
  title: '发版检查清单',
  content:
    '## 发版前\n\n1. 回归用例全部通过\n2. 更新 **版本说明**\n3. 通知客服团队\n\n> 周五下午不发版',
  tags: ['发版'],
};

export function seedFavorites(context: Context, [owner, friend]: readonly Account[]): void {
  if (!owner || !friend) return;
  const userId = owner.id;
  let clock = context.now() - 170 * HOUR;
  const kept = createFavorites({ ...context, now: () => (clock += 23.7 * HOUR) });
  const keep = (sourceType: string, favorite: { contentType: string; content: string }) =>
    kept.add({ userId, sourceType, sourceId: context.nextId(), ...favorite, remark: '', tags: [] });

  const attached = ['voice', 'place', 'file', 'picture'].map((name): MessageBody => {
    const { kind, content, ext } = attachment(context, name);
    return { type: mapMsgTypeToType(kind), content, extra: ext };
  });
  const said: MessageBody = {
    type: 'text',
    content: `报销单每月 25 号之前交给财务，发票抬头写公司全称${emojiMarker('1f44c')}`,
  };
  const combineId = generateCombineId(userId, friend.id);
  const source = { id: '', combineId, sessionType: 0, displayName: friend.nickname } as const;
  for (const message of [...attached, said]) {
    keep('message', favoriteOfMessage({ ...message, ...source }));
  }
  const page = { url: `${context.address}/pages/onboarding`, title: '新员工入职指引' };
  keep('web', { contentType: 'link', content: JSON.stringify(page) });
  kept.writeNote(userId, RELEASE_NOTE);
}
