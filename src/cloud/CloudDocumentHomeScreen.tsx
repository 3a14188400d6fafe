import { useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { Pressable, ScrollView, StyleSheet, View } from 'react-native';
import { explain } from '../core/errors';
import { logWarn } from '../core/log';
import { useRefetchOnFocus } from '../core/query/useRefetchOnFocus';
import {
  AppText,
  type AppTheme,
  BackButton,
  Button,
  Empty,
  QueryFallback,
  Screen,
  ScreenHeader,
  SectionHeader,
  Tabs,
  TextButton,
  useAppTheme,
  useThemedStyles,
} from '../ui';
import { Icon, type IconName } from '../ui/icons/Icon';
import { CloudNodeRow } from './browse/CloudNodeRow';
import { StrandedDrafts } from './browse/StrandedDrafts';
import { SPACE_LOOKS } from './browse/spaceKinds';
import { useOpenNode } from './browse/useOpenNode';
import { cloudDocumentApi } from './cloudDocumentApi';
import { pickCloudFiles } from './files/transfer';
import { UploadButton } from './files/UploadButton';
import { changeCloud, useCloudFavorites, useCloudRecent, useCloudSpaces } from './queries';
import { useCloudTenant } from './store';

export function CloudDocumentHomeScreen() {
  const tenantId = useCloudTenant();
  return (
    <Screen safeArea={false}>
      <ScreenHeader
        title="云文档"
        left={<BackButton />}
        right={tenantId && <UploadButton pick={pickCloudFiles} target={ownRoot} />}
      />
      {tenantId ? <Home key={tenantId} /> : <Empty title="无法确定当前云文档租户" />}
    </Screen>
  );
}

const ownRoot = async () => ({
  spaceId: (await cloudDocumentApi.ensurePersonalSpace()).id,
  parentId: null,
});

function Home() {
  const navigation = useNavigation();
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const spaces = useCloudSpaces();

  // Somebody new to a company sees its teams' spaces, and has none of their own yet.
  const lacksOwnSpace = spaces.data?.every(({ spaceType }) => spaceType !== 'PERSONAL');
  useEffect(() => {
    if (!lacksOwnSpace) return;
    changeCloud(api => api.ensurePersonalSpace()).catch(error =>
      logWarn('[CloudDocumentHome] no personal space', error),
    );
  }, [lacksOwnSpace]);

  return (
    <ScrollView contentContainerStyle={styles.page}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="搜索"
        onPress={() => navigation.navigate('CloudSearchResult', {})}
        style={({ pressed }) => [styles.search, pressed && styles.pressed]}
      >
        <Icon name="magnify" size={20} color={colors.icon.secondary} />
        <AppText variant="callout" tone="tertiary">
          搜索
        </AppText>
      </Pressable>
      <View style={styles.entries}>
        {(['knowledge', 'personal', 'team'] as const).map(kind => (
          <Entry
            key={kind}
            {...SPACE_LOOKS[kind]}
            onPress={() => navigation.navigate('CloudSpaceList', { kind })}
          />
        ))}
        <Entry
          title="回收站"
          icon="trash-can-outline"
          onPress={() => navigation.navigate('CloudRecycleBin')}
        />
      </View>
      {spaces.isError && (
        <View style={styles.failure}>
          <AppText role="alert" variant="subhead" tone="danger" style={styles.wide}>
            {explain(spaces.error, '空间列表加载失败')}
          </AppText>
          <Button title="重试" type="ghost" size="small" onPress={() => spaces.refetch()} />
        </View>
      )}
      <Shortlists />
    </ScrollView>
  );
}

function Entry({ title, icon, onPress }: { title: string; icon: IconName; onPress(): void }) {
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={title}
      onPress={onPress}
      style={({ pressed }) => [styles.entry, pressed && styles.pressed]}
    >
      <View style={styles.tile}>
        <Icon name={icon} size={26} color={colors.action.accent} />
      </View>
      <AppText variant="footnote">{title}</AppText>
    </Pressable>
  );
}

const TABS = [
  { value: 'recent', label: '最近' },
  { value: 'favorites', label: '收藏' },
] as const;

const ALL_FAVORITES = { spaceId: '', parentId: null, title: '收藏', mode: 'favorites' } as const;

/** The first ten of the recent and of the favourite nodes. */
function Shortlists() {
  const navigation = useNavigation();
  const styles = useThemedStyles(createStyles);
  const [tab, setTab] = useState<'recent' | 'favorites'>('recent');
  const lists = {
    recent: useCloudRecent({ pageSize: 10 }),
    favorites: useCloudFavorites({ pageSize: 10 }),
  };
  useRefetchOnFocus(lists.recent, lists.favorites);
  const nodes = lists[tab].data?.pages[0]?.data;
  const recent = lists.recent.data?.pages[0]?.data;
  const { openNode, mediaPreview } = useOpenNode();

  return (
    <>
      {recent && <StrandedDrafts recent={recent} />}
      <View style={styles.tabs}>
        <Tabs value={tab} options={TABS} onChange={setTab} />
      </View>
      {!nodes && <QueryFallback query={lists[tab]} />}
      {nodes?.length === 0 && <Empty title={tab === 'recent' ? '暂无最近访问' : '暂无收藏'} />}
      {tab === 'favorites' && !!nodes?.length && (
        <View style={styles.heading}>
          <SectionHeader
            title="收藏"
            action={
              <TextButton
                title="查看全部"
                onPress={() => navigation.navigate('CloudNodeList', ALL_FAVORITES)}
              />
            }
          />
        </View>
      )}
      {nodes?.map(node => (
        <CloudNodeRow key={node.id} node={node} onPress={openNode} />
      ))}
      {mediaPreview}
    </>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    page: { flexGrow: 1, paddingBottom: spacing.space6 },
    search: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space2,
      minHeight: 40,
      marginHorizontal: spacing.space4,
      paddingHorizontal: spacing.space3,
      borderRadius: radii.lg,
      backgroundColor: colors.background.subtle,
    },
    pressed: { backgroundColor: colors.background.selected },
    entries: { flexDirection: 'row', padding: spacing.space2, paddingTop: spacing.space3 },
    entry: {
      flex: 1,
      alignItems: 'center',
      gap: spacing.space2,
      paddingVertical: spacing.space2,
      borderRadius: radii.lg,
    },
    tile: {
      width: 52,
      height: 52,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: radii.xl,
      backgroundColor: colors.background.accentSoft,
    },
    failure: {
      flexDirection: 'row',
      alignItems: 'center',
      marginHorizontal: spacing.space4,
      paddingLeft: spacing.space3,
      borderRadius: radii.md,
      backgroundColor: colors.status.dangerSoft,
    },
    wide: { flex: 1 },
    tabs: { paddingHorizontal: spacing.space4, paddingVertical: spacing.space2 },
    heading: { paddingLeft: spacing.space4, paddingRight: spacing.space2 },
  });
