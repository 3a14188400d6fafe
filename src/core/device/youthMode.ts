/** The device-wide switch that keeps social features out of reach until its PIN is entered again. */
import { create } from 'zustand';
import { persist } from 'zustand/middleware';
import { jsonStorage } from './keyValue';

interface YouthMode {
  enabled: boolean;
  /** Digest of the PIN; it stays when the mode is turned off. */
  password: string | null;
  /** Both reject with an error whose message is for the person. */
  enable(pin: string): Promise<void>;
  disable(pin: string): Promise<void>;
  verifyPassword(pin: string): Promise<boolean>;
}

const CIRCLE_ROUTES = new Set([
  'CircleFeed',
  'CircleDetail',
  'CircleCompose',
  'CircleUser',
  'CircleNotifications',
  'CircleVisibilityPicker',
]);
const GROUP_SQUARE_ROUTES = new Set([
  'GroupSquare',
  'GroupSquareList',
  'GroupSquareDetail',
  'GroupSquareQuiz',
  'GroupSquareSettings',
]);

export const YOUTH_MODE_REFUSAL = '青少年模式下无法使用此功能';

/** Why a screen stays closed in youth mode; undefined for those that don't. */
export function youthModeRefusal(routeName: string): string | undefined {
  if (CIRCLE_ROUTES.has(routeName)) return '青少年模式下无法访问圈子功能';
  if (GROUP_SQUARE_ROUTES.has(routeName)) return '青少年模式下无法访问群组广场';
  // A match makes a stranger a friend.
  return routeName === 'Meet' ? YOUTH_MODE_REFUSAL : undefined;
}

/** Fetched when a PIN is entered: the switch itself is part of the first load. */
const digestOf = async (pin: string) => (await import('../sha256')).sha256Hex(pin);

export const useYouthModeStore = create<YouthMode>()(
  persist(
    (set, get) => ({
      enabled: false,
      password: null,
      async enable(pin) {
        if (!/^[0-9]{4,6}$/.test(pin)) throw new Error('请输入4-6位数字密码');
        set({ enabled: true, password: await digestOf(pin) });
      },
      async disable(pin) {
        if (!(await get().verifyPassword(pin))) throw new Error('密码不正确');
        set({ enabled: false });
      },
      verifyPassword: async pin => (await digestOf(pin)) === get().password,
    }),
    {
      name: 'youth-mode-storage',
      storage: jsonStorage,
      partialize: ({ enabled, password }) => ({ enabled, password }),
    },
  ),
);
