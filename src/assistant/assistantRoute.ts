/** On which screens the assistant is offered, and what each of them is about. */
import { extractPureUserId } from '../core/ids';
import type { RouteSnapshot } from '../core/navigation/navigation';
import { asFields, asText, type Fields, saysYes } from '../core/read';
import type { AssistantSurface } from './catalogue';

export interface AssistantRoute {
  name: string;
  surface: AssistantSurface;
  /** The id of what is shown, or a fixed name for a list. */
  resourceId: string;
  /** Tells one subject from another: suggestions don't outlast an analysis of a different one. */
  conversationId: string;
  conversationName: string;
  isGroup: boolean;
  hasActiveDocument: boolean;
  params: Fields;
}

type Subject = Omit<AssistantRoute, 'name' | 'params'>;

export function resolveAssistantRoute(route: RouteSnapshot | undefined): AssistantRoute | null {
  if (!route) return null;
  const params = asFields(route.params);
  const subject = subjectOf(route.name, params);
  return subject && { ...subject, name: route.name, params };
}

/** Parameters are read as the screens read them: pushes and links carry only text. */
function subjectOf(name: string, params: Fields): Subject | null {
  const text = (key: string) => asText(params[key]);
  const nodeId = text('nodeId');
  switch (name) {
    case 'ChatRoom': {
      const isGroup = saysYes(params.isGroup);
      const id = isGroup ? text('sessionId') : extractPureUserId(text('sessionId'));
      return id ? { ...about('chat', id, text('name') ?? '当前会话'), isGroup } : null;
    }
    case 'TaskDetail': {
      const id = text('taskId') ?? '';
      return /^\d+$/.test(id) ? about('task', id, '任务详情', `task-${id}`) : null;
    }
    case 'TaskList':
      return about('task', 'task-list', '任务中心');
    case 'UserProfile': {
      const id = extractPureUserId(text('userId'));
      return id ? about('contact', id, '联系人', `contact-${id}`) : null;
    }
    case 'AddressBook':
      return about('contact', 'contact-list', '通讯录');
    case 'CloudEditor':
      return nodeId
        ? { ...cloud(nodeId, '云文档', `cloud-doc-${nodeId}`), hasActiveDocument: true }
        : null;
    case 'CloudDocumentHome':
      return cloud('cloud-document-home', '云文档');
    case 'CloudSpaceList': {
      const kind = text('kind') ?? 'personal';
      return cloud(`cloud-spaces-${kind}`, SPACE_NAMES.get(kind) ?? '个人空间');
    }
    case 'CloudNodeList': {
      // The lists that span all spaces differ by their mode alone.
      const list = text('spaceId') ?? text('mode') ?? '';
      return cloud(`cloud-list-${list}-${text('parentId') ?? 'root'}`, text('title') ?? '云文档');
    }
    case 'CloudSearchResult': {
      const keyword = text('keyword');
      const title = keyword ? `搜索：${keyword}` : '云文档搜索';
      return cloud('cloud-search', title, `cloud-search-${keyword ?? 'all'}`);
    }
    case 'CloudSharedList':
      return cloud('cloud-shared', '与我共享');
    case 'CloudRecycleBin':
      return cloud('cloud-recycle-bin', '回收站');
    case 'CloudVersion':
      return nodeId ? cloud(`cloud-versions-${nodeId}`, '版本记录') : null;
    case 'CloudFilePreview':
      return nodeId ? cloud(`cloud-file-${nodeId}`, text('name') ?? '文件预览') : null;
    default:
      return null;
  }
}

const SPACE_NAMES = new Map([
  ['knowledge', '知识库'],
  ['team', '团队空间'],
]);

const about = (
  surface: AssistantSurface,
  resourceId: string,
  conversationName: string,
  conversationId = resourceId,
): Subject => ({
  surface,
  resourceId,
  conversationId,
  conversationName,
  isGroup: false,
  hasActiveDocument: false,
});

const cloud = (resourceId: string, name: string, conversationId?: string) =>
  about('cloud_document', resourceId, name, conversationId);

export const subjectKey = (subject: Pick<AssistantRoute, 'surface' | 'conversationId'>) =>
  `${subject.surface}:${subject.conversationId}`;
