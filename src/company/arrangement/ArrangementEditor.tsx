/** Five pages over one working copy. Most changes are stored at once; a group's entries with it. */
import { type ComponentProps, type PropsWithChildren, useState } from 'react';
import { ScrollView } from 'react-native';
import type { TenantApp, WorkbenchConfig, WorkbenchGroup } from '../../im/organizations/records';
import {
  AppText,
  BackButton,
  GroupedScreen,
  ListRow,
  ScreenHeader,
  SettingsSection,
  TextButton,
  useAppTheme,
} from '../../ui';
import { displayModeOf, removeAt } from './arrangement';
import { arrangementSaver } from './arrangementSaver';
import { EditGroupPage } from './EditGroupPage';
import { GroupSortPage, type SortedGroup } from './GroupSortPage';
import { GroupsPage } from './GroupsPage';
import { MODE_NAMES, ModePage } from './ModePage';

type Page =
  | { name: 'home' | 'mode' | 'groups' }
  | { name: 'groupSort'; sorted: SortedGroup[] }
  | { name: 'editGroup'; index: number; typedName: string };

interface Props {
  organizationId: string;
  initial: WorkbenchConfig;
  availableApps: readonly TenantApp[];
}

export function ArrangementEditor({ organizationId, initial, availableApps }: Props) {
  const [config, setConfig] = useState(initial);
  const [page, setPage] = useState<Page>({ name: 'home' });
  const [save] = useState(() => arrangementSaver(organizationId));
  const { groups } = config;

  const store = (change: Partial<WorkbenchConfig>, when?: { now: boolean }) => {
    setConfig({ ...config, ...change });
    void save(change, when);
  };
  const showHome = () => setPage({ name: 'home' });
  const showGroups = () => setPage({ name: 'groups' });
  const finish = (changed: WorkbenchGroup[]) => {
    store({ groups: changed });
    showGroups();
  };

  switch (page.name) {
    case 'home':
      return (
        <Frame title="工作台显示" left={<BackButton />}>
          <HomePage config={config} onOpen={name => setPage({ name })} />
        </Frame>
      );

    case 'mode':
      return (
        <Frame title="显示模式" left={<BackButton onPress={showHome} />}>
          <ModePage
            mode={displayModeOf(config)}
            // Who chooses it again may have been asked to try again.
            onChoose={mode => store(mode === displayModeOf(config) ? {} : { displayMode: mode })}
          />
        </Frame>
      );

    case 'groups': {
      const sort = () =>
        setPage({ name: 'groupSort', sorted: groups.map((group, key) => ({ ...group, key })) });
      return (
        <Frame
          title="应用分组排序"
          left={<BackButton onPress={showHome} />}
          right={<TextButton title="分组排序" onPress={sort} />}
        >
          <GroupsPage
            groups={groups}
            onChange={changed => store({ groups: changed })}
            onEdit={index =>
              setPage({ name: 'editGroup', index, typedName: groups[index]?.name ?? '' })
            }
          />
        </Frame>
      );
    }

    case 'groupSort': {
      const done = () => finish(page.sorted.map(({ key, ...group }) => group));
      return (
        <Frame
          title="分组排序"
          left={<TextButton title="取消" onPress={showGroups} />}
          right={<TextButton title="完成" onPress={done} />}
        >
          <GroupSortPage groups={page.sorted} onChange={sorted => setPage({ ...page, sorted })} />
        </Frame>
      );
    }

    case 'editGroup': {
      const group = groups[page.index];
      const name = page.typedName.trim();
      const groupsWith = (change: Partial<WorkbenchGroup>) =>
        groups.map(other => (other === group ? { ...group, ...change } : other));
      const done = () => {
        if (name) finish(groupsWith({ name }));
      };
      return (
        <Frame
          title="编辑分组"
          left={<BackButton onPress={showGroups} />}
          right={<TextButton title="完成" onPress={done} />}
        >
          {group && (
            <EditGroupPage
              group={group}
              availableApps={availableApps}
              typedName={page.typedName}
              onType={typedName => setPage({ ...page, typedName })}
              onSubmit={done}
              onChangeApps={apps => store({ groups: groupsWith({ apps }) }, { now: false })}
              onDelete={() => finish(removeAt(groups, page.index))}
            />
          )}
        </Frame>
      );
    }
  }
}

function Frame({ children, ...header }: PropsWithChildren<ComponentProps<typeof ScreenHeader>>) {
  return (
    <GroupedScreen safeArea={false}>
      <ScreenHeader {...header} />
      {children}
    </GroupedScreen>
  );
}

function HomePage(props: { config: WorkbenchConfig; onOpen(page: 'mode' | 'groups'): void }) {
  const { config, onOpen } = props;
  const { spacing } = useAppTheme();
  const value = (text: string) => (
    <AppText variant="subhead" tone="secondary">
      {text}
    </AppText>
  );
  return (
    <ScrollView contentContainerStyle={{ padding: spacing.space4, gap: 14 }}>
      <SettingsSection>
        <ListRow
          title="显示模式"
          trailing={value(MODE_NAMES[displayModeOf(config)])}
          onPress={() => onOpen('mode')}
        />
      </SettingsSection>
      <SettingsSection>
        <ListRow
          title="应用分组排序"
          trailing={value(`${config.groups.length} 个分组`)}
          onPress={() => onOpen('groups')}
        />
      </SettingsSection>
      <AppText
        variant="footnote"
        tone="tertiary"
        style={{ paddingHorizontal: spacing.space4, marginTop: -6 }}
      >
        你可以根据类别和使用频率对应用分组排序。
      </AppText>
      <SettingsSection>
        <ListRow
          title="工作台应用显示"
          trailing={value(`${config.groups.flatMap(group => group.apps).length} 个应用`)}
        />
      </SettingsSection>
    </ScrollView>
  );
}
