/** Who waits to be let into a group. Only its owner and administrators may ask. */
import { http } from '../../auth/http/http';
import type { PageRequest } from '../../core/query/pagedQuery';
import { asFields, asList, asNumber, asTexts } from '../../core/read';

export type JoinApplication = ReturnType<typeof readApplication>;

/** Every query about a group's applications begins with it, so that a push can renew them all. */
export const applicationsKey = (groupId: string) => ['joinApplications', groupId];

export async function applyPage(request: { groupId: string } & Partial<PageRequest>) {
  const page = asFields(
    await http.post('/groupSquare/applyPage', { pageNo: 1, pageSize: 20, ...request }),
  );
  return { data: asList(page.data).map(readApplication), total: asNumber(page.total) ?? 0 };
}

const readApplication = (value: unknown) => asTexts(value, 'userId', 'userNickname', 'reason');
