/** Gathers what a screen shows, afresh for every analysis. */
import { useAuthStore } from '../../auth/authStore';
import { useFriendStore } from '../../im/people/friendStore';
import { uuid } from '../../platform/system/crypto';
import { taskApi } from '../../tasks/taskApi';
import type { AssistantRoute } from '../assistantRoute';
import { capabilitiesForSurface, cloudDocumentCapabilities } from '../catalogue';
import { formatLocalTime } from '../localTimes';
import { buildChatContext, nameOfChat, readChatMessages } from './chat';
import { buildCloudContext } from './cloud';
import type { AssistantAnalyzeInput, AssistantContextData, AssistantTrigger } from './input';

const LISTED = 50;

/** Rejects when the subject itself can't be read; what only accompanies it is left empty. */
export async function buildAssistantAnalyzeInput(
  opened: AssistantRoute,
  trigger: AssistantTrigger,
): Promise<AssistantAnalyzeInput> {
  const { surface } = opened;
  const route =
    surface === 'chat' ? { ...opened, conversationName: await nameOfChat(opened) } : opened;
  const { user } = useAuthStore.getState();
  const messages = surface === 'chat' ? await readChatMessages(route) : [];
  const data: AssistantContextData = await BUILDERS[surface](route);
  return {
    requestId: uuid(),
    ...trigger,
    surface,
    conversationId: route.conversationId,
    conversationName: data.document?.title || route.conversationName,
    isGroup: route.isGroup,
    latestMessageSeq: messages.at(-1)?.seq ?? null,
    currentUser: {
      id: user?.username || user?.id || 'current-user',
      name: user?.nickname || user?.name || '当前用户',
    },
    messages,
    contextData: { now: formatLocalTime(Date.now()), ...data },
    previousActions: [],
    capabilities:
      surface === 'cloud_document'
        ? cloudDocumentCapabilities(!!data.document)
        : capabilitiesForSurface(surface),
    client: { appVersion: 'mobile', protocolVersion: 1 },
  };
}

const BUILDERS = {
  chat: buildChatContext,
  task: buildTaskContext,
  contact: buildContactContext,
  cloud_document: buildCloudContext,
};

async function buildTaskContext({ name, resourceId }: AssistantRoute) {
  if (name === 'TaskDetail') return { resourceId, task: await taskApi.getDetail(resourceId) };
  const { data } = await taskApi.getList({ view: 'assigned', pageNo: 1, pageSize: LISTED });
  return { resourceId, tasks: data };
}

function buildContactContext({ resourceId }: AssistantRoute) {
  const { friends } = useFriendStore.getState();
  const contact = friends.find(({ userId }) => userId === resourceId);
  return { resourceId, contact, contacts: friends.slice(0, LISTED) };
}
