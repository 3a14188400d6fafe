/** Links that let anybody read a node or a space, as long as whoever made them may. */

import { randomBytes } from 'node:crypto';
import { PERMISSION_CODES } from '../../src/cloud/records';
import { asNumber, asOneOf, asText, type Fields } from '../../src/core/read';
import { DAY } from '../../src/core/time/durations';
import { hashPassword } from '../accounts/passwords';
import { createTurns } from '../beside/turns';
import type { Api, Context } from '../context';
import { shared } from '../feature';
import { collection } from '../records/collection';
import { bodyOf, Refusal, success } from '../replies';
import { notFound, rightsOf } from './rights';
import { type Caller, treeOf } from './tree';

export interface Share extends Caller {
  /** Its token. */
  id: string;
  /** A node, or else a whole space. */
  nodeId?: string;
  spaceId?: string;
  expiresAt?: number;
  passwordHash?: string;
  /** What a browser gets for the right password. */
  pass: string;
}

export const sharesOf = shared(({ database }) => collection<Share>(database, 'cloud_shares'));

/** Hashing keeps a thread busy. Links can have any number of passwords, and sign-ins must not wait for them. */
export const inTurn = createTurns(1);

export function addShareRoutes(api: Api, context: Context): void {
  const rights = rightsOf(context);
  const shares = sharesOf(context);

  async function create(caller: Caller, of: Pick<Share, 'nodeId' | 'spaceId'>, terms: Fields) {
    const days = asOneOf(asNumber(terms.expireDays), [0, 1, 7, 30]);
    if (days === undefined) throw new Refusal('000400', '有效期无效');
    const password = asText(terms.password);
    const { id, tenantId, nodeId } = shares.put({
      id: secret(),
      pass: secret(),
      ...caller,
      ...of,
      expiresAt: days === 0 ? undefined : context.now() + days * DAY,
      passwordHash: password && (await inTurn(() => hashPassword(password))),
    });
    return success({ id, token: id, tenantId, nodeId, permissionType: PERMISSION_CODES.READ });
  }

  api.post('/cloud-doc/nodes/:id/share', async request => {
    const caller = rights.callerOf(request);
    const { id: nodeId } = rights.node(caller, request.req.param('id'), 'EDIT');
    return create(caller, { nodeId }, await bodyOf(request));
  });

  api.post('/cloud-doc/shares', async request => {
    const caller = rights.callerOf(request);
    const body = await bodyOf(request);
    const field = body.resourceType === 'KNOWLEDGE' ? 'knowledgeBaseId' : 'id';
    const resourceId = asText(body.resourceId) ?? '';
    const [space] = treeOf(context).spaces.find(one => one[field] === resourceId, resourceId);
    if (!space) throw notFound();
    const { spaceId } = rights.place(caller, { spaceId: space.id }, 'EDIT');
    return create(caller, { spaceId }, body);
  });
}

const secret = () => randomBytes(18).toString('base64url');
