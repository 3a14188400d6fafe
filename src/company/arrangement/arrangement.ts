/** How a company's workbench is arranged, and the changes to it. Each makes a new copy. */
import { clamp } from '../../core/clamp';
import type {
  TenantApp,
  WorkbenchApp,
  WorkbenchConfig,
  WorkbenchGroup,
} from '../../im/organizations/records';

export type DisplayMode = 'list' | 'grid';

export const displayModeOf = ({ displayMode }: WorkbenchConfig): DisplayMode =>
  displayMode === 'grid' ? 'grid' : 'list';

/** What editing begins with: at least one group, and the applications under their names of today. */
export function workingCopy(stored: WorkbenchConfig, apps: readonly TenantApp[]): WorkbenchConfig {
  const groups = stored.groups.map(group => ({
    ...group,
    apps: group.apps.map(entry => ({
      ...entry,
      appName: nameOf(entry.appId, apps) ?? entry.appName,
    })),
  }));
  return { ...stored, groups: groups.length > 0 ? groups : addGroup([], '默认分组') };
}

export { reorder as reorderWorkbenchApps, reorder as reorderWorkbenchGroups };

export const addGroup = (groups: readonly WorkbenchGroup[], name: string): WorkbenchGroup[] =>
  renumber([...groups, { id: null, name, sortOrder: 0, apps: [] }]);

/** Of groups, or of a group's entries. */
export const removeAt = <Item extends Sorted>(items: readonly Item[], index: number): Item[] =>
  renumber(items.filter((_, at) => at !== index));

/** In the order of the choice. It only adds: what is there stays, whether chosen or not. */
export function addApps(
  entries: readonly WorkbenchApp[],
  chosenIds: readonly string[],
  apps: readonly TenantApp[],
): WorkbenchApp[] {
  const added = chosenIds
    .filter(id => !entries.some(entry => String(entry.appId) === id))
    .map((id, index) => ({
      id: null,
      appId: /^[1-9]\d{0,14}$/.test(id) ? Number(id) : id,
      appName: nameOf(id, apps) ?? `应用 ${id}`,
      visible: true,
      sortOrder: entries.length + index,
    }));
  return [...entries, ...added];
}

/** Where a row lands that was dragged by so many rows' heights. Halves go upwards: -0.5 stays. */
export const dragTarget = (index: number, rows: number, count: number) =>
  clamp(index + Math.round(rows), 0, count - 1);

type Sorted = { sortOrder: number };

function reorder<Item extends Sorted>(items: readonly Item[], from: number, to: number): Item[] {
  const reordered = [...items];
  reordered.splice(to, 0, ...reordered.splice(from, 1));
  return renumber(reordered);
}

const renumber = <Item extends Sorted>(items: readonly Item[]): Item[] =>
  items.map((item, sortOrder) => ({ ...item, sortOrder }));

const nameOf = (appId: string | number, apps: readonly TenantApp[]) =>
  apps.find(app => app.id === String(appId))?.name;
