/** Which messages were kept from this device. The favourites themselves are asked of the server. */
import { create } from 'zustand';
import { persist } from 'zustand/middleware';
import { ownUserId } from '../../auth/ownUser';
import { registerSignOutStep } from '../../auth/signOut';
import { jsonStorage } from '../../core/device/keyValue';
import { queryClient } from '../../core/query/queryClient';
import { favoriteApi } from './favoriteApi';
import { favoriteOfMessage, type KeptMessage, sourceIdOf } from './favoriteContent';

interface FavoriteStore {
  favoritedIds: Readonly<Record<string, true>>;
  isFavorited(messageId: string): boolean;
  /** False when it had been kept before. */
  addFavoriteFromMessage(message: KeptMessage): Promise<boolean>;
  /**
   * Lets messages be kept again whose favourites are gone. It goes by numbers: older versions, and
   * perhaps the server, have rounded the long ones.
   */
  unmark(isGone: (source: number) => boolean): void;
  reset(): void;
}

/** Every query of favourites begins with it. */
export const FAVORITES_KEY = ['favorites'] as const;

export const reloadFavorites = () =>
  void queryClient.invalidateQueries({ queryKey: FAVORITES_KEY });

export const useFavoriteStore = create<FavoriteStore>()(
  persist(
    (set, get) => ({
      favoritedIds: {},
      isFavorited: messageId => get().favoritedIds[messageId] === true,

      async addFavoriteFromMessage(message) {
        if (get().isFavorited(message.id)) return false;
        const userId = ownUserId();
        const isNew = await save(message);
        if (ownUserId() !== userId) return isNew;
        set({ favoritedIds: { ...get().favoritedIds, [message.id]: true } });
        reloadFavorites();
        return isNew;
      },

      unmark(isGone) {
        const staying = Object.entries(get().favoritedIds).filter(([messageId]) => {
          // A mark that can't be told from its favourite must not block the message for good.
          const sourceId = sourceIdOf(messageId);
          return sourceId !== undefined && !isGone(Number(sourceId));
        });
        set({ favoritedIds: Object.fromEntries(staying) });
      },

      reset: () => set({ favoritedIds: {} }),
    }),
    {
      name: 'favorite-storage',
      storage: jsonStorage,
      partialize: ({ favoritedIds }) => ({ favoritedIds }),
    },
  ),
);

registerSignOutStep('收藏', () => useFavoriteStore.getState().reset());

/** As many digits as every number holds exactly. */
const SAFE_DIGITS = 15;

async function save(message: KeptMessage): Promise<boolean> {
  const digits = sourceIdOf(message.id) ?? String(Date.now());
  const sourceId = digits.length <= SAFE_DIGITS ? Number(digits) : digits;
  try {
    await favoriteApi.addFavorite({
      sourceType: 'message',
      sourceId,
      ...favoriteOfMessage(message),
    });
    return true;
  } catch (error) {
    // The server says it in its message only.
    if (error instanceof Error && /FAVORITE_EXISTS|已收藏/.test(error.message)) return false;
    throw error;
  }
}
