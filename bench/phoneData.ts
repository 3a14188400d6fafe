/** Fills the database of a phone before the app opens it. Runs in a page of the app's address. */
import { sessionDAO, sqliteService } from '../src/storage';
import { insertPlainly, textsFrom } from './messages';

export interface Chat {
  friendId: string;
  messages: number;
}

/** Resolves to the newest text of each chat. */
export async function fillPhone(userId: string, chats: readonly Chat[]): Promise<string[]> {
  await sqliteService.init();
  await sessionDAO.batchInsertOrUpdate(
    chats.map(({ friendId }, at) => ({ id: String(at + 1), user_id: userId, friend_id: friendId })),
  );
  const newest: string[] = [];
  for (const { friendId, messages } of chats) {
    const texts = textsFrom(friendId, userId, messages);
    await insertPlainly(texts);
    newest.push(texts.at(-1)?.msg_content ?? '');
  }
  await sqliteService.close();
  return newest;
}
