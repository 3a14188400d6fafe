import { isRefusal } from '../../core/errors';
import type { IconName } from '../../ui/icons/Icon';
import type { CloudDocumentApi } from '../cloudDocumentApi';
import type { CloudSpaceKind } from '../kinds';

export const SPACE_LOOKS: Record<CloudSpaceKind, { title: string; icon: IconName }> = {
  knowledge: { title: '知识库', icon: 'book-open-variant' },
  personal: { title: '个人空间', icon: 'folder-open-outline' },
  team: { title: '团队空间', icon: 'account-group-outline' },
};

export interface SpaceEntry {
  /** Of the space or the knowledge base. */
  id: string;
  /** Where its nodes lie. */
  spaceId: string;
  name: string;
}

export async function listSpaces(
  api: CloudDocumentApi,
  kind: CloudSpaceKind,
): Promise<SpaceEntry[]> {
  if (kind === 'knowledge') return api.getKnowledgeBases();
  const isTeam = kind === 'team';
  // The space of a knowledge base comes as a team's.
  const [spaces, bases] = await Promise.all([
    api.getSpaces(),
    isTeam ? api.getKnowledgeBases().catch(noneIfRefused) : [],
  ]);
  return spaces
    .filter(({ spaceType }) => spaceType === (isTeam ? 'TEAM' : 'PERSONAL'))
    .filter(({ id }) => !bases.some(base => base.spaceId === id))
    .map(({ id, name }) => ({ id, spaceId: id, name }));
}

/** Whoever may see no knowledge base still has a team. */
function noneIfRefused(error: unknown): [] {
  if (isRefusal(error)) return [];
  throw error;
}

export function createSpace(api: CloudDocumentApi, kind: CloudSpaceKind, name: string) {
  if (kind === 'knowledge') return api.createKnowledgeBase({ name });
  return kind === 'team' ? api.createTeamSpace({ name }) : api.ensurePersonalSpace();
}
