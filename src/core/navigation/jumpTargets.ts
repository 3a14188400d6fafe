/**
 * Where banners, workbench entries and web pages may send the person: to a web page, or to one of
 * the app's own screens. Whatever else a text says, it opens nothing.
 */
import { parseOrNothing } from '../json';
import { type Fields, isFields, saysYes } from '../read';
import { navigateToWebView, openRoute } from './navigation';

export type JumpTarget =
  | { type: 'url'; url: string }
  /** `query` holds the screen's parameters. */
  | { type: 'route'; path: string; query: Fields };

/** A web address, or {"path": "TaskDetail", "query": {"taskId": "42"}}. */
export function parseJumpTarget(text: string | null | undefined): JumpTarget | null {
  const source = text?.trim() ?? '';
  const isAddress = /^https?:\/\/\S+$/i.test(source);
  return isAddress ? { type: 'url', url: source } : parseRoutePayload(parseOrNothing(source));
}

/** What a web page posts to open one of the app's screens. */
export function parseTopicNavigateMessage(text: string | null | undefined): JumpTarget | null {
  const message = parseOrNothing(text?.trim() ?? '');
  const isForUs =
    isFields(message) && message.source === 'vey-topic' && message.type === 'navigate';
  return isForUs ? parseRoutePayload(message.payload) : null;
}

export function openJumpTarget(target: JumpTarget | null, title?: string): void {
  if (target?.type === 'url') navigateToWebView(target.url, title);
  if (target?.type === 'route') {
    const hasParams = Object.keys(target.query).length > 0;
    openRoute(target.path, hasParams ? target.query : undefined);
  }
}

export function parseRoutePayload(value: unknown): JumpTarget | null {
  if (!isFields(value)) return null;
  const { path, query = {} } = value;
  const name = typeof path === 'string' ? path.trim() : '';
  return isFields(query) && MOBILE_JUMP_ROUTES.has(name)
    ? { type: 'route', path: name, query: harmless(name, query) }
    : null;
}

/** These screens act on their other parameters at once: they send a message, or follow a code. */
const ONLY_PARAMETERS: Readonly<Record<string, readonly string[]>> = {
  ChatRoom: ['sessionId', 'name', 'isGroup', 'scrollToMessageId'],
  Scan: [],
};

function harmless(route: string, query: Fields): Fields {
  const allowed = ONLY_PARAMETERS[route];
  if (!allowed) return query;
  const kept = Object.entries(query).filter(([name]) => allowed.includes(name));
  // A group goes by its own name, whatever a page calls it.
  return Object.fromEntries(kept.filter(([name]) => name !== 'name' || !saysYes(query.isGroup)));
}

/**
 * What these screens do as soon as they open. A page sends the person there unasked, so they have to
 * agree first; who presses a banner or a tile has chosen it.
 */
const ACTS_BY_ITSELF: Readonly<Record<string, string>> = {
  Meet: '打开后会自动为你匹配，匹配成功即与对方互加好友。',
  RobotFace: '打开后会使用麦克风，开始语音对话。',
  Attendance: '打开后，如果你开启了快捷打卡，会自动打卡。',
};

/** Undefined for a screen that waits for the person. */
export const consequenceOf = (target: JumpTarget): string | undefined =>
  target.type === 'route' ? ACTS_BY_ITSELF[target.path] : undefined;

/** Tabs, the sign-in screens and the browser itself are not among them. */
export const MOBILE_JUMP_ROUTES: ReadonlySet<string> = new Set(
  `
  AccountSecurity AddCustomer AddFriend AppBotDirectory AppBotProfile ArticleDetail Attendance
  AttendanceManagement AttendanceRecords AttendanceSettings ChatRoom CircleCompose CircleDetail
  CircleFeed CircleNotifications CircleUser CloudDocumentHome CloudEditor CloudFilePreview
  CloudMove CloudNodeList CloudPermission CloudRecycleBin CloudSearchResult CloudShare
  CloudSharedList CloudSpaceList CloudVersion Company CustomerInviteQr CustomerList
  CustomerManagement EditProfile EnterpriseAdminManagement EnterpriseAppManagement
  EnterpriseChatManagement EnterpriseChatRetention EnterpriseContacts
  EnterpriseGroupChatSettings EnterpriseInfo EnterpriseMemberEdit EnterpriseMessageSettings
  EnterpriseSensitiveWords EnterpriseWorkbenchDisplay FaceToFaceGroup Favorite FriendRequests
  GroupAnnouncement GroupCreate GroupInfo GroupMembers GroupQrCode HelpCenter InviteToCompany
  LocationDetail ManageEnterprise Meet MemberResign Migration MyQrCode NotificationSettings
  PersonaCreate PersonaCustomForm PersonaEdit PersonaList PersonaNovelImport PhoneContacts
  Profile RecommendToFriend ReminderList Report RobotFace Scan Schedule ScheduleDetail
  ScheduleEdit SendCustomerInvite Settings TaskDetail TaskEdit TaskList UserPersonaEdit
  UserProfile WebhookDetail WebhookList YouthMode
  `
    .trim()
    .split(/\s+/),
);
