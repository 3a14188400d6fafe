/** A company's applications and how its workbench arranges them. */
import { asFields, asList, asText, asTexts, type Fields } from '../../src/core/read';
import { companiesOf, type Role } from '../accounts/companies';
import { sendable } from '../bounds';
import type { Account, Api, Context } from '../context';
import type { Feature } from '../feature';
import { collection } from '../records/collection';
import { bodyOf, Refusal, success } from '../replies';
import { APPS, tenantAppsOf } from './tenantApps';

/**
 * Serves the list of a company's applications, their switches and the layout of its workbench.
 * Each route first resolves the organization id through tenantFor, which demands a role: members
 * may list applications, while switching them and reading or saving the layout take an
 * administrator. The switches live in tenantAppsOf and the layout in its own collection, one
 * record per tenant. Saving and seeding both go through store, so stored groups and entries have
 * ids either way.
 */
export function workbench(context: Context): Feature {
  const companies = companiesOf(context);
  const apps = tenantAppsOf(context);
  const arrangements = collection<{ id: string; config: Fields }>(context.database, 'workbenches');

  const tenantFor = ({ id }: Account, organizationId: unknown, role: Role) =>
    companies.require(id, companies.tenantOf(id, asText(organizationId)), role).company.tenantId;

  /** Replaces the whole; groups and entries without an id get one. */
  function store(tenantId: number, { groups, ...config }: Fields): void {
    // The id is written after the spread, so it replaces the item's own with its text form, or
    // with a new id if there is none.
    const numbered = (item: Fields) => ({ ...item, id: asText(item.id) ?? context.nextId() });
    const stored = asList(groups)
      .map(asFields)
      .map(group => ({ ...numbered(group), apps: asList(group.apps).map(asFields).map(numbered) }));
    // The record is keyed by tenant and put whole, so groups left out of a request are stored as
    // an empty list, not kept from before.
    arrangements.put({ id: String(tenantId), config: { ...config, groups: stored } });
  }

  function api(api: Api): void {
    api.post('/tenant/app/list', async request => {
      const { organizationId } = await bodyOf(request);
      // App ids are turned into BigInt because 1790000000000000007 is above 2 to the power of 53
      // and would be rounded as a number.
      const data = apps.of(tenantFor(request.var.account, organizationId, 'member')).map(app => ({
        appId: BigInt(app.id),
        appName: app.name,
        description: app.description,
        avatar: '',
        bindingStatus: app.isEnabled ? 'ENABLED' : 'DISABLED',
      }));
      return success({ data, total: data.length });
    });

    api.post('/tenant/app/updateStatus', async request => {
      const body = await bodyOf(request);
      const tenantId = tenantFor(request.var.account, body.organizationId, 'admin');
      const { appId, status } = asTexts(body, 'appId', 'status');
      // Checked against the fixed list, so no switch is stored for an application that does not
      // exist.
      if (!APPS.some(({ id }) => id === appId)) throw new Refusal('000404', '应用不存在');
      if (status !== 'ENABLED' && status !== 'DISABLED') throw new Refusal('000400', '无效的状态');
      apps.setEnabled(tenantId, appId, status === 'ENABLED');
      return success();
    });

    api.get('/tenant/workbench/config', request => {
      const organizationId = request.req.query('organizationId');
      const tenantId = tenantFor(request.var.account, organizationId, 'admin');
      const stored = sendable(arrangements.get(String(tenantId))?.config);
      // The order of the spread decides: defaults first, then whatever was stored, then the tenant
      // id, which nothing stored can override. A company without a layout gets 'list' and null
      // groups.
      return success({ displayMode: 'list', groups: null, ...stored, organizationId: tenantId });
    });

    api.put('/tenant/workbench/config', async request => {
      const { organizationId, ...config } = await bodyOf(request);
      store(tenantFor(request.var.account, organizationId, 'admin'), config);
      return success();
    });
  }

  return {
    api,
    seed({ company, hasHistory }) {
      if (!hasHistory) return;
      // The position in SEEDED_GROUPS becomes the sort order, 0 and 1 for the groups, and starts
      // again at 0 for the entries within each.
      const groups = Object.entries(SEEDED_GROUPS).map(([name, icons], sortOrder) => ({
        name,
        sortOrder,
        apps: Object.entries(icons).map(([appName, icon], sortOrder) => {
          // Matched by name, so a label here must equal one in APPS exactly or the entry has no
          // appId.
          const appId = APPS.find(app => app.name === appName)?.id;
          return { appId, appName, icon, visible: true, sortOrder };
        }),
      }));
      store(company.tenantId, { displayMode: 'grid', groups });
    },
  };
}

/**
 * Keys are group names, then application names with their icons; their order is the order shown in
 * sortOrder.
 */
const SEEDED_GROUPS = {
  行政人事: { 审批: 'check-decagram', 考勤打卡: 'clock-outline' },
  协同办公: { 云文档: 'cloud-outline', 日程: 'calendar', 任务: 'format-list-checks' },
};
