/** The applications that companies have. Each is on until an administrator switches it off. */

import { shared } from '../feature';
import { collection } from '../records/collection';

/**
 * Holds the fixed list of applications and, for each tenant, which are switched off. Only the
 * exceptions are stored, so a new tenant or a new entry in this list starts enabled without any
 * record being written.
 */
export const APPS = [
  { id: '1', name: '审批', description: '请假、报销、用章，在手机上提交和处理' },
  { id: '2', name: '考勤打卡', description: '上下班打卡，查看考勤记录' },
  { id: '3', name: '云文档', description: '和同事一起写文档、存文件' },
  { id: '4', name: '日程', description: '安排会议，查看同事的忙闲' },
  { id: '5', name: '任务', description: '分派任务，跟进进度' },
  { id: '6', name: '客户管理', description: '查看和导出企业的客户' },
  { id: '1790000000000000007', name: '公司公告', description: '放假安排和重要通知' },
];

export const tenantAppsOf = shared(({ database }) => {
  const switchedOff = collection<{ id: string }>(database, 'disabled_tenant_apps');
  return {
    of: (tenantId: number) =>
      APPS.map(app => ({ ...app, isEnabled: !switchedOff.get(`${tenantId}:${app.id}`) })),

    setEnabled(tenantId: number, appId: string, isEnabled: boolean): void {
      const id = `${tenantId}:${appId}`;
      // Tenant 7 switching off app '3' stores the id '7:3'; switching it on removes that record,
      // which of then reads as enabled.
      if (isEnabled) switchedOff.remove(id);
      else switchedOff.put({ id });
    },
  };
});
