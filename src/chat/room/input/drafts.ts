/** What each conversation's input holds. It stays on the device until it is sent. */
import { create } from 'zustand';
import { persist } from 'zustand/middleware';
import { ownUserId } from '../../../auth/ownUser';
import { jsonStorage } from '../../../core/device/keyValue';
import { type Draft, NOTHING_WRITTEN } from './draft';

/** By conversation, for each user of this device. Conversations without a draft have no entry. */
const useDrafts = create<Readonly<Record<string, Draft>>>()(
  persist((): Readonly<Record<string, Draft>> => ({}), {
    name: 'draft-storage',
    storage: jsonStorage,
    // Nobody is being picked any more at the next start.
    partialize: drafts =>
      Object.fromEntries(
        Object.entries(drafts).map(([key, { openMention: _, ...draft }]) => [key, draft]),
      ),
  }),
);

const keyOf = (conversationId: string) => `${ownUserId()} ${conversationId}`;

export const useDraft = (conversationId: string): Draft =>
  useDrafts(drafts => drafts[keyOf(conversationId)] ?? NOTHING_WRITTEN);

export const draftOf = (conversationId: string): Draft =>
  useDrafts.getState()[keyOf(conversationId)] ?? NOTHING_WRITTEN;

export function changeDraft(conversationId: string, change: (draft: Draft) => Draft): void {
  const key = keyOf(conversationId);
  useDrafts.setState(({ [key]: draft = NOTHING_WRITTEN, ...others }) => {
    const changed = change(draft);
    const isEmpty = changed.text === '' && !changed.quote;
    return isEmpty ? others : { ...others, [key]: changed };
  }, true);
}

export const clearDraft = (conversationId: string) =>
  changeDraft(conversationId, () => NOTHING_WRITTEN);
