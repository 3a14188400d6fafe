/** What the agent is told of a screen. It goes out as JSON, with these names. */
import type { MessageKind } from '../../core/messages/kinds';
import type { Friend } from '../../im/people/friendStore';
import type { Task } from '../../tasks/task';
import type { AssistantCapability, AssistantSurface } from '../catalogue';

/** How the person has asked. */
export type AssistantTrigger =
  | { triggerMode: 'long_press' }
  | { triggerMode: 'single_click_input'; userPrompt: string }
  | { triggerMode: 'double_click_shortcut'; requestedOperationCode: string };

/** The agent's own numbering of kinds, not the connection's: a kind's number is its place here. */
export const MESSAGE_KINDS: readonly MessageKind[] = [
  'text',
  'image',
  'voice',
  'video',
  'file',
  'location',
  'action',
  'merge_forward',
  'custom',
  'sticker',
  'markdown',
  'card',
];

export interface AssistantContextMessage {
  /** The only ids that a suggestion may cite. */
  id: string;
  /** Its time in epoch milliseconds. */
  seq: string;
  senderId: string;
  senderName: string;
  senderRole: 'current_user' | 'other';
  /** Its kind's place in `MESSAGE_KINDS`. */
  msgType: number;
  content: string;
  sendTime: string;
}

export interface OpenDocument {
  nodeId: string;
  title: string;
  revision: string;
  plainText: string;
  truncated: boolean;
  contentLength: number;
  hasRichContent: boolean;
}

/** Named is what an action reads again later; the rest is for the agent alone. */
export interface AssistantContextData {
  task?: Task;
  contact?: Friend;
  document?: OpenDocument;
  spaceId?: string;
  parentId?: string | null;
  [other: string]: unknown;
}

/** What an action works on: the screen as it was analysed, wherever the person is by now. */
export interface AssistantExecutionContext {
  surface: AssistantSurface;
  conversationId: string;
  conversationName: string;
  isGroup: boolean;
  /** Oldest first; none outside a chat. */
  messages: readonly AssistantContextMessage[];
  contextData: AssistantContextData;
}

export interface AssistantAnalyzeInput extends AssistantExecutionContext {
  /** The answer must repeat it. */
  requestId: string;
  triggerMode: AssistantTrigger['triggerMode'];
  userPrompt?: string;
  requestedOperationCode?: string;
  latestMessageSeq: string | null;
  currentUser: { id: string; name: string };
  previousActions: readonly { operationCode: string; status: string }[];
  capabilities: readonly AssistantCapability[];
  client: { appVersion: 'mobile'; protocolVersion: 1 };
}
