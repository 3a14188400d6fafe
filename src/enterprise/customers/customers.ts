/** A tenant's customers: page by page, those of one member, or all as a spreadsheet. */
import { queryOptions, skipToken } from '@tanstack/react-query';
import { rememberUser } from '../../auth/authStore';
import { http } from '../../auth/http/http';
import { HttpError } from '../../auth/http/restClient';
import { RefusedError } from '../../core/errors';
import { parseOrNothing } from '../../core/json';
import { logAndThrow } from '../../core/log';
import { pagedQuery } from '../../core/query/pagedQuery';
import { asFields, asText } from '../../core/read';
import { MINUTE } from '../../core/time/durations';
import { customerApi, type TenantCustomerFilter } from '../../im/organizations/customerApi';
import type { EnterpriseMember } from '../../im/organizations/records';
import { handOver } from '../../platform/sharing/handOver';
import { files } from '../../platform/storage/files';
import { FOR_ONE_VISIT } from '../queries';
import { newExportPath } from './exportedFiles';

const SPREADSHEET = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';
const OPENING_BRACE = 0x7b;
/** All customers of a company may take the server a while. */
const EXPORT_PATIENCE = 5 * MINUTE;

export const employeeName = ({ userNickname, name, userId }: EnterpriseMember) =>
  userNickname || name || userId;

export const customersQuery = (filter: TenantCustomerFilter) => ({
  ...pagedQuery(['enterprise', 'customers', filter], page =>
    customerApi
      .tenantCustomerList({ ...filter, ...page })
      .catch(logAndThrow('[CustomerManagement] fetch failed')),
  ),
  gcTime: 0,
  staleTime: 0,
});

/** The leaver's customers. Here the leaver is named by account, in the resignation by membership. */
export const previewQuery = (tenantId: string, userId: string | undefined) =>
  queryOptions({
    queryKey: ['enterprise', 'resignPreview', tenantId, userId],
    queryFn: userId
      ? () =>
          customerApi
            .resignPreview(tenantId, userId)
            .catch(logAndThrow('[MemberResign] preview failed'))
      : skipToken,
    ...FOR_ONE_VISIT,
  });

export async function exportCustomers(filter: TenantCustomerFilter): Promise<void> {
  const options = { responseType: 'arraybuffer', timeout: EXPORT_PATIENCE } as const;
  const isSameUser = rememberUser();
  const reply = await http
    .get<ArrayBuffer>(customerApi.tenantCustomerExport(filter), options)
    .catch(error => {
      throw error instanceof HttpError ? refusal(error.body, `HTTP ${error.status}`) : error;
    });
  // Sign-out has removed the exports, and whoever holds the phone now is not to see this one.
  if (!isSameUser()) return;
  const spreadsheet = new Uint8Array(reply);
  // A refusal comes with status 200 too, as JSON.
  if (spreadsheet[0] === OPENING_BRACE) {
    throw refusal(parseOrNothing(new TextDecoder().decode(spreadsheet)), '');
  }
  const path = newExportPath();
  await files.writeBytes(path, spreadsheet);
  await handOver.share(path, { mimeType: SPREADSHEET, message: '客户列表' });
}

const refusal = (envelope: unknown, otherwise: string) =>
  new RefusedError(asText(asFields(envelope).message) ?? otherwise);
