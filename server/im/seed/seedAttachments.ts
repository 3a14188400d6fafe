/** What the seeded people sent each other besides words, by the name that a dialogue gives it. */

import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { buildMsgContent, type MessageBody } from '../../../src/core/messages/content';
import { CustomMsgType, mapTypeToMsgType } from '../../../src/core/messages/kinds';
import { buildChatThumbnailUrl } from '../../../src/media/upload/thumbnailUrl';
import type { Context } from '../../context';
import { addressOf } from '../../maps/city';
import { objectsOf } from '../../objects/objects';

const ATTACHMENTS: Record<string, (context: Context) => MessageBody> = {
  picture(context) {
    const { url } = store(context, 'home-page.jpg');
    const thumbnailUrl = buildChatThumbnailUrl(url, 'image/jpeg', '') ?? undefined;
    return { type: 'image', content: url, extra: { width: 1200, height: 800, thumbnailUrl } };
  },
  voice: context => ({
    type: 'voice',
    content: store(context, 'front-desk.m4a').url,
    extra: { duration: 3 },
  }),
  place() {
    const place = { latitude: 31.2397, longitude: 121.4998 };
    const address = addressOf(place);
    return { type: 'location', content: address, extra: { ...place, address } };
  },
  file(context) {
    const { url, size } = store(context, 'review.txt');
    const extra = { fileName: '评审要点.txt', fileSize: size, mimeType: 'text/plain' };
    return { type: 'file', content: url, extra };
  },
  link: ({ address }) => ({
    type: 'text',
    content: `入职指引也发给他 ${address}/pages/onboarding`,
  }),
  contact({ accounts }) {
    const { id, nickname = '' } = accounts.byPhone('13800000005') ?? {};
    const extra = { customType: CustomMsgType.PERSONAL_CARD, userId: id, username: id, nickname };
    return { type: 'custom', content: nickname, extra };
  },
  call() {
    const call = { callType: 'audio', result: 'completed', duration: 312 };
    const extra = { customType: CustomMsgType.CALL_RESULT, ...call };
    return { type: 'custom', content: '[语音通话]', extra };
  },
};

export function attachment(context: Context, name: string) {
  const message = ATTACHMENTS[name]?.(context);
  if (!message) throw new Error(`No attachment is called ${name}`);
  const { type, extra: ext } = message;
  return { kind: mapTypeToMsgType(type), content: buildMsgContent(message), ext };
}

function store(context: Context, name: string): { url: string; size: number } {
  const bytes = readFileSync(join(__dirname, 'attachments', name));
  return { url: objectsOf(context).put(bytes, name), size: bytes.length };
}
