/** The pictures that the user keeps to send as stickers. They go at sign-out. */
import { create } from 'zustand';
import { persist } from 'zustand/middleware';
import { registerSignOutStep } from '../../auth/signOut';
import { jsonStorage } from '../../core/device/keyValue';

export interface SavedSticker {
  id: string;
  url: string;
  /** Epoch milliseconds. */
  createdAt: number;
}

interface StickerStore {
  /** The newest last; no two with the same address. */
  stickers: readonly SavedSticker[];
  addSticker(url: string): void;
  removeSticker(id: string): void;
  hasSticker(url: string): boolean;
  reset(): void;
}

export const useStickerStore = create<StickerStore>()(
  persist(
    (set, get) => ({
      stickers: [],
      addSticker(url) {
        if (get().hasSticker(url)) return;
        const createdAt = Date.now();
        const id = `sticker_${createdAt}_${Math.random().toString(36).slice(2, 8)}`;
        set({ stickers: [...get().stickers, { id, url, createdAt }] });
      },
      removeSticker: id => set({ stickers: get().stickers.filter(kept => kept.id !== id) }),
      hasSticker: url => get().stickers.some(kept => kept.url === url),
      reset: () => set({ stickers: [] }),
    }),
    { name: 'sticker-storage', storage: jsonStorage, partialize: ({ stickers }) => ({ stickers }) },
  ),
);

registerSignOutStep('贴图', () => useStickerStore.getState().reset());
