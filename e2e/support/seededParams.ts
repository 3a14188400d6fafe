/** Parameters with which any screen finds something of 张伟's in the seed. */
import { objectsOf } from '../../server/objects/objects';
import { SESSION_SECONDS, ticketsOf } from '../../server/personas/computers';
import { collection } from '../../server/records/collection';
import type { Service } from '../../server/service';
import { PEOPLE } from './people';

export type Params = Record<string, unknown>;

const SHORT_DOCUMENT = JSON.stringify({
  type: 'doc',
  content: [{ type: 'paragraph', content: [{ type: 'text', text: '周五提测' }] }],
});

/** One record fits all: each route takes from it what it reads. */
export function seededParams(
  { context }: Service,
  phone: { url(): string },
): (route: string) => Params {
  const { accounts, database } = context;
  const [ownId, userId] = [PEOPLE.张伟, PEOPLE.李娜].map(number => accounts.byPhone(number)?.id);
  const first = (table: string, fits: (item: Params) => boolean = () => true) =>
    collection<{ id: string } & Params>(database, table).find(fits)[0];
  const idIn = (from: string) =>
    database.prepare(`SELECT CAST(id AS TEXT) id FROM ${from}`).get()?.id;
  const document = first('cloud_nodes', node => node.nodeType === 'DOCUMENT');
  const file = first('cloud_nodes', node => node.nodeType === 'FILE');
  const personaOf = (type: string) =>
    first('personas', item => item.ownerId === ownId && item.type === type)?.id;
  const character = personaOf('character');
  const assistant = { personaId: personaOf('assistant') };
  const message = { id: '1', content: '周五见', type: 'text', senderName: '李娜', sendTime: 1e12 };
  const page = new URL('/privacy.html', phone.url()).href;
  const organization = { organizationId: '1001', organizationName: '澄语科技' };
  const shared = {
    userId,
    username: userId,
    nickname: '李娜',
    name: '李娜',
    title: '首页改版',
    keyword: '方案',
    sessionId: userId,
    conversationId: userId,
    conversationName: '李娜',
    messageId: '1',
    messageContent: '周五见',
    messages: [message],
    groupId: idIn('im_group'),
    appId: 'standup',
    postId: idIn('circle_post'),
    taskId: first('tasks')?.id,
    eventId: first('schedules')?.id,
    id: '1',
    nodeId: document?.id,
    spaceId: document?.spaceId,
    kind: 'team',
    personaId: character,
    personaUsername: character,
    latitude: 31.23,
    longitude: 121.47,
    address: '人民广场',
    url: page,
    previewUrl: page,
    fileUrl: page,
    fileName: '隐私政策',
    ...organization,
  };
  const listed = { groupId: first('square_listings')?.id };
  const written = Buffer.from(SHORT_DOCUMENT);
  const own: Record<string, Params> = {
    AgentRemote: {
      deviceId: 'demo-desktop',
      url: new URL(ticketsOf(context).issue({ id: 0, accountId: ownId ?? '' }), page).href,
      sessionExpiresAt: SESSION_SECONDS,
    },
    AssistantForm: assistant,
    AssistantMemory: assistant,
    AssistantTaskDetail: { taskId: first('assistant_tasks', task => task.ownerId === ownId)?.id },
    AssistantTaskList: assistant,
    CallScreen: { remoteUserId: userId, remoteUserName: '李娜', callType: 'audio', groupId: '' },
    CircleVisibilityPicker: { mode: 'selected' },
    CloudFilePreview: { nodeId: file?.id, name: file?.name },
    EnterpriseMemberEdit: { member: { id: idIn('members'), userId: ownId, ...organization } },
    ForwardMulti: { mode: 'merge' },
    GroupMemberPicker: { mode: 'invite' },
    GroupSquareDetail: listed,
    GroupSquareList: { mode: 'hot', keyword: '' },
    GroupSquareQuiz: { groupId: undefined },
    VeyDocumentPreview: { fileUrl: objectsOf(context).put(written, 'a.vey'), fileName: '纪要.vey' },
    WebhookDetail: { mode: 'create' },
  };
  return route => ({ ...shared, ...own[route] });
}
