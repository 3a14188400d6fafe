/** The second tab: the app's tools, and what the server adds to them. */
import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useYouthModeStore } from '../../core/device/youthMode';
import { logWarn } from '../../core/log';
import { useRefetchOnFocus } from '../../core/query/useRefetchOnFocus';
import { MOBILE_NAVIGATION_SCENE, navigationQuery } from '../../im/homeApi';
import { BannerCarousel } from '../../media/BannerCarousel';
import {
  type AppTheme,
  GroupedScreen,
  ScreenHeader,
  SectionHeader,
  SegmentedControl,
  useThemedStyles,
} from '../../ui';
import { AppGrid } from './AppGrid';
import { type Segment, TILES } from './tiles';

const SEGMENTS = [
  { value: 'personal', label: '个人' },
  { value: 'enterprise', label: '企业' },
] as const;

export function WorkbenchScreen() {
  const styles = useThemedStyles(createStyles);
  const isYouthMode = useYouthModeStore(state => state.enabled);
  const [segment, setSegment] = useState<Segment>('personal');
  const scene = MOBILE_NAVIGATION_SCENE[segment];
  // A tab never closes: each change of the segment asks again, and each return.
  const navigation = useQuery({
    ...navigationQuery(scene),
    staleTime: 0,
    placeholderData: keepPreviousData,
  });
  useRefetchOnFocus(navigation);
  useEffect(() => {
    if (navigation.error) logWarn('[Workbench] load navigation failed', navigation.error);
  }, [navigation.error]);

  const tiles = TILES[segment].filter(tile => !(isYouthMode && tile.isHiddenInYouthMode));
  return (
    <GroupedScreen safeArea={false}>
      <ScreenHeader title="应用" />
      <ScrollView contentContainerStyle={styles.content}>
        <SegmentedControl value={segment} options={SEGMENTS} onChange={setSegment} />
        <BannerCarousel scene={scene} />
        <View style={styles.card}>
          <SectionHeader title={segment === 'enterprise' ? '常用应用' : '个人工具'} />
          <AppGrid tiles={tiles} entries={navigation.data ?? []} />
        </View>
      </ScrollView>
    </GroupedScreen>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    content: { padding: spacing.space4, gap: spacing.space4 },
    card: {
      padding: spacing.space3,
      borderRadius: radii.lg,
      backgroundColor: colors.surface.primary,
    },
  });
