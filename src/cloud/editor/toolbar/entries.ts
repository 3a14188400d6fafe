/** The toolbar's entries for a state of the page. */
import type { IconName } from '../../../ui/icons/Icon';
import type { Command, PageState, Step, TableAction, TextAlign, Toggle } from '../pageMessages';

export interface Look {
  label: string;
  /** An icon, or else a text. */
  icon?: IconName;
  text?: string;
  active?: boolean;
  disabled?: boolean;
}

export interface Action extends Look {
  command: Command;
}

export interface Group extends Look {
  options: Action[];
  /** Its options stay after a press: several are often needed in a row. */
  keepOpen?: boolean;
}

export function formatEntries(state: PageState): (Action | Group)[] {
  const { active, possible, textAlign, headingLevel } = state;
  const step = (type: Step, icon: IconName, label: string): Action => ({
    label,
    icon,
    disabled: !possible.includes(type),
    command: { type },
  });
  const toggle = (payload: Toggle, icon: IconName, label: string): Action => ({
    label,
    icon,
    active: active.includes(payload),
    disabled: !possible.includes(payload),
    command: { type: 'toggle', payload },
  });
  const align = (payload: TextAlign, label: string): Action => ({
    label,
    icon: `format-align-${payload}`,
    active: textAlign === payload,
    command: { type: 'set-text-align', payload },
  });
  const paragraph: Action = {
    label: '正文',
    text: '正文',
    active: !headingLevel,
    disabled: !headingLevel,
    command: { type: 'toggle-heading', payload: headingLevel ?? 1 },
  };
  const headings = ([1, 2, 3, 4] as const).map(
    (level): Action => ({
      label: `标题 ${level}`,
      text: `H${level}`,
      active: headingLevel === level,
      disabled: !possible.includes('heading'),
      command: { type: 'toggle-heading', payload: level },
    }),
  );

  return [
    step('undo', 'undo', '撤销'),
    step('redo', 'redo', '重做'),
    toggle('bold', 'format-bold', '加粗'),
    toggle('italic', 'format-italic', '斜体'),
    toggle('underline', 'format-underline', '下划线'),
    toggle('strike', 'format-strikethrough-variant', '删除线'),
    group('format-align-left', '对齐', [
      align('left', '左对齐'),
      align('center', '居中'),
      align('right', '右对齐'),
      align('justify', '两端对齐'),
    ]),
    group('format-list-bulleted', '列表', [
      toggle('bulletList', 'format-list-bulleted', '无序列表'),
      toggle('orderedList', 'format-list-numbered', '有序列表'),
      toggle('taskList', 'format-list-checks', '任务列表'),
    ]),
    { ...group('format-size', '标题级别', [paragraph, ...headings]), keepOpen: true },
    toggle('blockquote', 'format-quote-close', '引用'),
    toggle('code', 'code-tags', '行内代码'),
    step('lift', 'format-indent-decrease', '减少缩进'),
    step('sink', 'format-indent-increase', '增加缩进'),
    TABLE,
  ];
}

/** What was typed as an address that may be stored: '' removes the link, undefined is none. */
export function linkAddressOf(typed: string): string | undefined {
  const address = typed.trim();
  if (address === '' || /^(https?:\/\/|mailto:|tel:)\S+$/i.test(address)) return address;
  return /^[^\s:/]+\.[^\s:/]+(:\d+)?([/?#]\S*)?$/.test(address) ? `https://${address}` : undefined;
}

function group(icon: IconName, label: string, options: Action[]): Group {
  const chosen = options.find(option => option.active);
  return { label, icon: chosen?.icon ?? icon, active: chosen !== undefined, options };
}

const table = (payload: TableAction, icon: IconName, label: string): Action => ({
  label,
  icon,
  command: { type: 'table-action', payload },
});

const TABLE: Group = {
  label: '表格',
  icon: 'table',
  keepOpen: true,
  options: [
    table('insertTable', 'table', '插入表格'),
    table('addRowAfter', 'table-row-plus-after', '下方插入行'),
    table('deleteRow', 'table-row-remove', '删除行'),
    table('addColumnAfter', 'table-column-plus-after', '右侧插入列'),
    table('deleteColumn', 'table-column-remove', '删除列'),
    table('mergeCells', 'table-merge-cells', '合并单元格'),
    table('splitCell', 'table-split-cell', '拆分单元格'),
  ],
};
