/** One suggestion of the agent, from the moment it has passed the checks. */
import type { Fields } from '../../core/read';
import type { ScheduleDraft } from '../../schedules/schedule';
import type { AssistantCapability } from '../catalogue';

export interface AssistantAction
  extends Pick<AssistantCapability, 'operationCode' | 'name' | 'riskLevel' | 'repeatPolicy'> {
  operationId: string;
  title: string;
  description: string;
  /** As the agent wrote them: the required ones are there, but any may be of any type. */
  params: Fields;
  sourceMessageIds: readonly string[];
  status: 'pending' | 'executing' | 'processed' | 'failed' | 'cancelled';
  result?: AssistantActionResult;
  errorMessage?: string;
  /** The editor has been opened with the result's draft. */
  wasDraftOpened?: boolean;
}

export interface AssistantActionResult {
  summary: string;
  detail?: string;
  /** The detail was copied. */
  isOnClipboard?: boolean;
  /** Nothing is saved until the person does so in the editor. */
  scheduleDraft?: AssistantScheduleDraft;
  /** Of a document that was created. */
  cloudNodeId?: string;
  cloudNodeSpaceId?: string;
  cloudNodeParentId?: string | null;
}

interface AssistantScheduleDraft extends ScheduleDraft {
  sourceConversationId: string;
  sourceConversationIsGroup: boolean;
  sourceMessageIds: readonly string[];
}

/** The title is the agent's to choose, so what the person confirms begins with what will be done. */
export const headingOf = ({ name, title }: AssistantAction) =>
  title.startsWith(name) ? title : `${name}：${title}`;

export const canRun = ({ status }: AssistantAction) => status === 'pending' || status === 'failed';

export const isSettled = ({ status }: AssistantAction) =>
  status === 'processed' || status === 'cancelled';

/** Whether "全部执行" takes it along. */
export const runsInBulk = ({ repeatPolicy }: AssistantAction) => repeatPolicy !== 'confirm_each';

export const hasWaitingDraft = ({ result, wasDraftOpened }: AssistantAction) =>
  result?.scheduleDraft !== undefined && !wasDraftOpened;
