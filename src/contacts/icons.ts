import type { IconName } from '../ui/icons/Icon';

export const CONTACT_ICONS = {
  newFriend: 'account-box-plus-outline',
  myFriend: 'account-outline',
  myGroup: 'account-multiple-outline',
  enterprise: 'sitemap-outline',
} as const satisfies Record<string, IconName>;
