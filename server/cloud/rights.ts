/**
 * Who may do what. A personal space is its owner's alone. In a team's space every colleague may
 * edit, and its founder and the company's administrators own everything. Whoever made a node owns
 * it and what lies in it. For anybody else the nearest grant that names them counts, which in a
 * team's space can also be less than they would have without it.
 */
import {
  type CloudPermissionEntry,
  FORBIDDEN,
  GONE,
  type CloudPermissionType as Level,
  PERMISSION_CODES,
} from '../../src/cloud/records';
import { asText } from '../../src/core/read';
import { companiesOf, type Member } from '../accounts/companies';
import type { ApiRequest } from '../context';
import { departmentsOf } from '../enterprise/departments';
import { shared } from '../feature';
import { Refusal } from '../replies';
import { type Caller, type Node, type Place, type Space, treeOf } from './tree';

type Subject = Pick<CloudPermissionEntry, 'subjectType' | 'subjectId'>;

const names = (grant: Subject, { subjectType, subjectId }: Subject) =>
  grant.subjectType === subjectType && grant.subjectId === subjectId;

/** Of a node, from itself and the folders around it: the nearest grant counts. */
interface Inherited {
  isDeleted?: boolean | undefined;
  isOwned?: boolean | undefined;
  granted?: Level | undefined;
}

function remembered<Value>(look: (id: string) => Value): (id: string) => Value {
  const known = new Map<string, Value>();
  return id => {
    const value = known.has(id) ? (known.get(id) as Value) : look(id);
    known.set(id, value);
    return value;
  };
}

const LACKING: Record<Level, string> = {
  READ: '内容不存在或已被删除',
  EDIT: '你没有编辑权限',
  OWNER: '仅所有者可以进行此操作',
};

export const reaches = (level: Level | undefined, needed: Level) =>
  level !== undefined && PERMISSION_CODES[level] >= PERMISSION_CODES[needed];

/** What somebody may not even read doesn't exist for them. */
export const notFound = () => new Refusal(GONE, LACKING.READ);

export const rightsOf = shared(context => {
  const companies = companiesOf(context);
  const tree = treeOf(context);

  function standingOf({ userId, tenantId }: Caller) {
    if (tenantId === `-${userId}`) return { role: 'owner', departmentId: null };
    const member = companies.member(tenantId, userId);
    return member?.hasResigned ? undefined : member;
  }

  /** Whom grants may name to mean this person: themselves, then their departments from the inside out. */
  function subjectsOf({
    userId,
    departmentId,
  }: Pick<Member, 'userId' | 'departmentId'>): Subject[] {
    const subjects: Subject[] = [{ subjectType: 'USER', subjectId: userId }];
    for (let id = departmentId; id; id = departmentsOf(context).get(id)?.parentId ?? null) {
      subjects.push({ subjectType: 'DEPARTMENT', subjectId: id });
    }
    return subjects;
  }

  /**
   * What a person may do, for one answer: the spaces and folders that many nodes lie in are looked
   * up once.
   */
  function rightsFor(caller: Caller) {
    const { userId, tenantId } = caller;
    const standing = standingOf(caller);
    const subjects = standing ? subjectsOf({ userId, departmentId: standing.departmentId }) : [];
    const spaceAt = remembered((id: string) => tree.spaces.get(id));
    const folderAt = remembered((id: string) => withAround(tree.nodes.get(id)));

    /** A node passes on what the folders around it have. */
    function withAround(node: Node | undefined): Inherited {
      if (!node) return {};
      const around = node.parentId ? folderAt(node.parentId) : {};
      const [grant] = subjects.flatMap(one => node.grants.filter(given => names(given, one)));
      return {
        isDeleted: node.isInBin || around.isDeleted,
        isOwned: node.ownerId === userId || around.isOwned,
        granted: grant?.permissionType ?? around.granted,
      };
    }

    /** Without a node, of the space's root. */
    function levelIn(space: Space | undefined, node?: Node): Level | undefined {
      if (!standing || space?.tenantId !== tenantId) return undefined;
      const isTeams = space.spaceType === 'TEAM';
      const { isOwned, granted } = withAround(node);
      if (isOwned || space.ownerId === userId) return 'OWNER';
      if (isTeams && standing.role !== 'member') return 'OWNER';
      return granted ?? (isTeams ? 'EDIT' : undefined);
    }

    return {
      levelIn,
      canSee: (node: Node) =>
        node.tenantId === tenantId &&
        !withAround(node).isDeleted &&
        levelIn(spaceAt(node.spaceId), node) !== undefined,
    };
  }

  const levelIn = (caller: Caller, space: Space | undefined, node?: Node) =>
    rightsFor(caller).levelIn(space, node);

  const levelOf = (caller: Caller, node: Node) =>
    levelIn(caller, tree.spaces.get(node.spaceId), node);

  function demand(level: Level | undefined, needed: Level): void {
    if (!level) throw notFound();
    if (!reaches(level, needed)) throw new Refusal(FORBIDDEN, LACKING[needed]);
  }

  /** Refuses also one that is deleted. */
  function node(caller: Caller, id: unknown, needed: Level): Node {
    const found = tree.nodes.get(asText(id) ?? '');
    if (!found || tree.isDeleted(found)) throw notFound();
    demand(levelOf(caller, found), needed);
    return found;
  }

  /** A folder, or without one the root of the space. */
  function place(
    caller: Caller,
    asked: { spaceId?: unknown; parentId?: unknown },
    needed: Level,
  ): Place {
    if (asText(asked.parentId)) {
      const { id, spaceId, nodeType } = node(caller, asked.parentId, needed);
      if (nodeType !== 'FOLDER') throw new Refusal('000400', '目标不是文件夹');
      if (needed !== 'READ') tree.refuseTooDeep(id);
      return { spaceId, parentId: id };
    }
    const spaceId = asText(asked.spaceId) ?? '';
    demand(levelIn(caller, tree.spaces.get(spaceId)), needed);
    return { spaceId, parentId: null };
  }

  return {
    /** Finds those of the company whom a grant is for. */
    membersOf(tenantId: string): (grant: Subject) => Member[] {
      const members = companies.members(tenantId).filter(({ hasResigned }) => !hasResigned);
      const known = members.map(member => ({ member, subjects: subjectsOf(member) }));
      return grant =>
        known
          .filter(({ subjects }) => subjects.some(one => names(grant, one)))
          .map(({ member }) => member);
    },
    levelIn,
    levelOf,
    node,
    place,
    canSee: (caller: Caller) => rightsFor(caller).canSee,

    /** That they belong to the tenant was checked with their token. */
    callerOf({ req, var: { account } }: ApiRequest): Caller {
      return { userId: account.id, tenantId: req.header('X-Tenant-Id') || `-${account.id}` };
    },
  };
});
