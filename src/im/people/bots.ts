/** Accounts behind which no person sits. */
import { extractPureUserId } from '../../core/ids';

/** The role of an account, as profiles give it in `roleId`. */
export enum UserRoleEnum {
  ROLE_USER = 1,
  ROLE_MESSAGE = 2,
  ROLE_LOGISTICS = 3,
  ROLE_TENANT = 4,
  ROLE_FILE = 5,
  ROLE_ORDER = 6,
  ROLE_OPERATE = 7,
  ROLE_PERSONA = 8,
  ROLE_OPEN_BOT = 10,
}

export const OPEN_BOT_ROLE_ID: number = UserRoleEnum.ROLE_OPEN_BOT;
export const AI_ASSISTANT_ROLE_ID = 12;

const FILE_ASSISTANT = 'bot_file';

/** The service's own assistants, by user id. */
export const BOT_USERS: ReadonlyMap<string, { label: string; icon: string }> = new Map([
  ['bot_message', { label: '消息助手', icon: '🤖' }],
  [FILE_ASSISTANT, { label: '文件助手', icon: '📁' }],
  ['bot_logistics', { label: '物流助手', icon: '🚚' }],
  ['bot_tenant', { label: '商家助手', icon: '🏪' }],
  ['bot_order', { label: '订单助手', icon: '📋' }],
  ['bot_operate', { label: '运营助手', icon: '📢' }],
]);

type UserId = string | null | undefined;
type RoleId = string | number | null | undefined;

const botOf = (userId: UserId) => BOT_USERS.get(extractPureUserId(userId));

export const isBotUser = (userId: UserId) => botOf(userId) !== undefined;

/** An assistant that only speaks: the file assistant takes messages like a person. */
export const isBotSession = (userId: UserId) =>
  isBotUser(userId) && extractPureUserId(userId) !== FILE_ASSISTANT;

export const getBotDisplayName = (userId: UserId) => botOf(userId)?.label ?? null;
export const getBotIcon = (userId: UserId) => botOf(userId)?.icon ?? null;
export const getBotStatusText = () => '机器人';

/** A bot of a company's own application. */
export const isApplicationBotUser = (userId: UserId, roleId?: RoleId) =>
  Number(roleId) === OPEN_BOT_ROLE_ID || extractPureUserId(userId).startsWith('appbot_');

/** Another system that writes into a group. It is no member: each message brings its name. */
export const isWebhookRobot = (userId: UserId) => extractPureUserId(userId).startsWith('webhook_');

export const isAiAssistantRole = (roleId: RoleId) => Number(roleId) === AI_ASSISTANT_ROLE_ID;
