import { type Routes, texts } from '../core/navigation/routes';
import { asOneOf, asText, asTextList, saysYes } from '../core/read';
import { MEMBER_MODES, type MembersMode } from './members/rules';

interface Params {
  GroupCreate: undefined;
  GroupMemberPicker:
    | { mode: 'create' }
    | { mode: 'invite'; groupId: string; existingMemberIds: readonly string[] };
  FaceToFaceGroup: undefined;
  GroupInfo: { groupId: string };
  GroupAnnouncement: { groupId: string };
  GroupQrCode: { groupId: string };
  GroupMembers: { groupId: string; mode?: MembersMode };
  GroupJoinApply: { groupId: string };
  WebhookList: { groupId: string };
  WebhookDetail:
    | { groupId: string; mode: 'create' }
    | { groupId: string; mode: 'manage'; webhookId: string };
  AppBotDirectory: { groupId: string };
  AppBotProfile: {
    /** A banner shows a robot without a group to install it in. */
    groupId?: string;
    organizationId: string;
    appId: string;
    canManage: boolean;
    installed: boolean;
  };
}

declare global {
  namespace ReactNavigation {
    interface RootParamList extends Params {}
  }
}

const ofGroup = texts(['groupId']);

export const groupsRoutes: Routes<keyof Params> = {
  GroupCreate: {
    title: '发起群聊',
    load: async () => (await import('./GroupMemberPickerScreen')).GroupCreateScreen,
  },
  GroupMemberPicker: {
    title: ({ mode }) => (mode === 'invite' ? '邀请成员' : '发起群聊'),
    read(given) {
      if (given.mode !== 'invite') return { mode: 'create' };
      const group = ofGroup(given);
      return (
        group && {
          ...group,
          mode: 'invite',
          existingMemberIds: asTextList(given.existingMemberIds),
        }
      );
    },
    load: async () => (await import('./GroupMemberPickerScreen')).GroupMemberPickerScreen,
  },
  FaceToFaceGroup: {
    title: '面对面建群',
    load: async () => (await import('./faceToFace/FaceToFaceGroupScreen')).FaceToFaceGroupScreen,
  },
  GroupInfo: {
    title: '群信息',
    read: ofGroup,
    load: async () => (await import('./info/GroupInfoScreen')).GroupInfoScreen,
  },
  GroupAnnouncement: {
    title: '群公告',
    read: ofGroup,
    load: async () => (await import('./GroupAnnouncementScreen')).GroupAnnouncementScreen,
  },
  GroupQrCode: {
    title: '群二维码',
    read: ofGroup,
    load: async () => (await import('./GroupQrCodeScreen')).GroupQrCodeScreen,
  },
  GroupMembers: {
    read(given) {
      const group = ofGroup(given);
      return group && { ...group, mode: asOneOf(given.mode, MEMBER_MODES) };
    },
    load: async () => (await import('./members/GroupMembersScreen')).GroupMembersScreen,
  },
  GroupJoinApply: {
    title: '入群申请',
    read: ofGroup,
    load: async () => (await import('./GroupJoinApplyScreen')).GroupJoinApplyScreen,
  },
  WebhookList: {
    read: ofGroup,
    load: async () => (await import('./robots/WebhookListScreen')).WebhookListScreen,
  },
  WebhookDetail: {
    read(given) {
      const [group, webhookId] = [ofGroup(given), asText(given.webhookId)];
      if (given.mode === 'create') return group && { ...group, mode: 'create' };
      return group && webhookId ? { ...group, mode: 'manage', webhookId } : null;
    },
    load: async () => (await import('./robots/WebhookDetailScreen')).WebhookDetailScreen,
  },
  AppBotDirectory: {
    title: '应用机器人',
    read: ofGroup,
    load: async () => (await import('./robots/AppBotDirectoryScreen')).AppBotDirectoryScreen,
  },
  AppBotProfile: {
    title: '机器人资料',
    read(given) {
      const ids = texts(['organizationId', 'appId'], ['groupId'])(given);
      return (
        ids && { ...ids, canManage: saysYes(given.canManage), installed: saysYes(given.installed) }
      );
    },
    load: async () => (await import('./robots/AppBotProfileScreen')).AppBotProfileScreen,
  },
};
