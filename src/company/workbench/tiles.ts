/** The workbench's own tiles. */
import type { AppIconGlyph } from '../../ui/icons/AppIcon';

export type Tile = Looks & ({ route: string } | { approvalPage: string });

interface Looks {
  title: string;
  icon: AppIconGlyph;
  gradient: readonly [start: string, end: string];
  /** Opens only for somebody who works in a company. */
  needsCompany?: true;
  isHiddenInYouthMode?: true;
}

const BLUE = ['#69b1ff', '#1677ff'] as const;
const CYAN = ['#5cdbd3', '#08979c'] as const;
const GREEN = ['#95de64', '#389e0d'] as const;
const GOLD = ['#ffd666', '#faad14'] as const;
const ORANGE = ['#ffc069', '#fa8c16'] as const;
const RED = ['#ff7875', '#f5222d'] as const;
const PURPLE = ['#b37feb', '#722ed1'] as const;

const AGENT: Tile = {
  title: 'AI智能体',
  icon: { family: 'agent', name: 'agent' },
  gradient: PURPLE,
  route: 'AgentDeviceList',
};
const TASKS: Tile = { title: '任务', icon: 'fund', gradient: ORANGE, route: 'TaskList' };
const SCHEDULE: Tile = { title: '日程', icon: 'calendar', gradient: RED, route: 'Schedule' };
const CLOUD: Tile = { title: '云文档', icon: 'cloud', gradient: BLUE, route: 'CloudDocumentHome' };
const FAVORITES: Tile = { title: '收藏', icon: 'star', gradient: GOLD, route: 'Favorite' };

export type Segment = 'personal' | 'enterprise';

export const TILES: Record<Segment, readonly Tile[]> = {
  personal: [
    AGENT,
    { title: '虚拟人格', icon: 'robot', gradient: CYAN, route: 'PersonaList' },
    { title: '个人信息', icon: 'idcard', gradient: GREEN, route: 'UserPersonaEdit' },
    TASKS,
    SCHEDULE,
    CLOUD,
    FAVORITES,
    {
      title: '奇遇',
      icon: { family: 'material', name: 'auto-awesome' },
      gradient: PURPLE,
      route: 'Meet',
    },
    {
      title: '群组广场',
      icon: 'contacts',
      gradient: CYAN,
      route: 'GroupSquare',
      isHiddenInYouthMode: true,
    },
  ],
  enterprise: [
    AGENT,
    {
      title: '部门管理',
      icon: 'bank',
      gradient: BLUE,
      route: 'ManageEnterprise',
      needsCompany: true,
    },
    { title: '创建企业', icon: 'shop', gradient: GREEN, route: 'Company' },
    TASKS,
    SCHEDULE,
    CLOUD,
    {
      title: '考勤管理',
      icon: 'clock-circle',
      gradient: CYAN,
      route: 'AttendanceManagement',
      needsCompany: true,
    },
    {
      title: '打卡',
      icon: 'check-square',
      gradient: GREEN,
      route: 'Attendance',
      needsCompany: true,
    },
    {
      title: '审批',
      icon: 'safety-certificate',
      gradient: ORANGE,
      approvalPage: '/pages/index/workFlow',
      needsCompany: true,
    },
    {
      title: '业务功能',
      icon: 'appstore',
      gradient: BLUE,
      approvalPage: '/pages/index/apply',
      needsCompany: true,
    },
    FAVORITES,
    { title: '客户管理', icon: 'contacts', gradient: CYAN, route: 'CustomerManagement' },
  ],
};
