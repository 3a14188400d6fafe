import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSettled } from '../../../core/query/useSettled';
import {
  AppText,
  type AppTheme,
  BackButton,
  besideField,
  choose,
  GroupedScreen,
  IconButton,
  QueryFallback,
  ScreenHeader,
  SearchInput,
  SectionHeader,
  TextButton,
  useThemedStyles,
} from '../../../ui';
import { useGroupSquare, useGroupSquareList } from '../queries';
import { JOIN_MODE_LABELS, JOIN_MODE_OPTIONS, JoinMode, type SquareGroup } from '../records';
import { SquareGroupCard } from '../SquareGroupCard';
import { FeatureCard, type FeatureVariant } from './FeatureCard';
import { MatchOverlay } from './MatchOverlay';
import { useRandomMatch } from './useRandomMatch';

export const SEARCH_DEBOUNCE_MS = 300;

const FILTERS = [{ value: 'all', label: '全部' } as const, ...JOIN_MODE_OPTIONS];

export function GroupSquareScreen() {
  const navigation = useNavigation();
  const styles = useThemedStyles(createStyles);
  const [joinMode, setJoinMode] = useState<JoinMode>();
  const isQuizOnly = joinMode === JoinMode.quiz;
  const { keyword, field } = useSearch();
  const square = useGroupSquare({ joinMode, sort: isQuizOnly ? 'latest' : 'recommend' });
  const found = useGroupSquareList({ sort: 'search', keyword, joinMode, enabled: !!keyword });
  const groups = keyword ? found.data?.pages[0]?.data : square.batch;
  const matching = useRandomMatch(joinMode);

  const chooseFilter = async () => {
    const choices = FILTERS.map(it => ({ ...it, selected: it.value === (joinMode ?? 'all') }));
    const choice = await choose<JoinMode | 'all'>('筛选', choices);
    if (choice !== undefined) setJoinMode(choice === 'all' ? undefined : choice);
  };
  const openFeature = (variant: FeatureVariant) => {
    if (variant === 'match') matching.start();
    else if (variant === 'quiz') navigation.navigate('GroupSquareQuiz', {});
    else navigation.navigate('GroupSquareList', { mode: variant });
  };
  const nextBatch = !keyword && !square.exhausted && (
    <TextButton title="换一批" onPress={square.refresh} />
  );

  return (
    <GroupedScreen safeArea={false}>
      <ScreenHeader
        title="群组广场"
        left={<BackButton />}
        right={
          <TextButton
            title={joinMode === undefined ? '筛选' : `筛选 · ${JOIN_MODE_LABELS[joinMode]}`}
            onPress={chooseFilter}
          />
        }
      />
      <View style={styles.search}>
        <View style={styles.fill}>
          <SearchInput accessibilityLabel="搜索群名称" placeholder="搜索群名称" {...field} />
        </View>
        {nextBatch}
      </View>
      {matching.state === 'nothingFound' && (
        <View style={styles.notice}>
          <AppText role="alert" variant="subhead" style={styles.fill}>
            暂时没有匹配到群
          </AppText>
          <IconButton icon="close" accessibilityLabel="关闭匹配提示" onPress={matching.close} />
        </View>
      )}
      <ScrollView {...besideField} contentContainerStyle={styles.content}>
        <Features isQuizOnly={isQuizOnly} onPress={openFeature} />
        <SectionHeader title={keyword ? '搜索结果' : '快速进组'} action={nextBatch} />
        {groups ? (
          <Grid groups={groups} />
        ) : (
          <QueryFallback query={keyword ? found : square.query} />
        )}
      </ScrollView>
      <MatchOverlay
        visible={matching.state === 'matching'}
        onMatch={matching.match}
        onClose={matching.close}
      />
    </GroupedScreen>
  );
}

function Features(props: { isQuizOnly: boolean; onPress(variant: FeatureVariant): void }) {
  const styles = useThemedStyles(createStyles);
  const column = (...variants: FeatureVariant[]) => (
    <View style={styles.column}>
      {variants.map(variant => (
        <FeatureCard key={variant} variant={variant} onPress={props.onPress} />
      ))}
    </View>
  );
  if (props.isQuizOnly) {
    return (
      <View style={styles.row}>
        {column('quiz')}
        {column('hot', 'latest')}
      </View>
    );
  }
  return (
    <View style={styles.rows}>
      <View style={styles.row}>
        {column('match')}
        {column('quiz')}
      </View>
      <View style={styles.row}>
        {column('hot')}
        {column('latest')}
      </View>
    </View>
  );
}

/** The keyword follows the field after a pause; at once when that is emptied or submitted. */
function useSearch() {
  const [value, onChangeText] = useState('');
  const [submitted, setSubmitted] = useState('');
  const typed = value.trim();
  const settled = useSettled(typed, SEARCH_DEBOUNCE_MS);
  return {
    keyword: typed === '' || typed === submitted ? typed : settled,
    field: { value, onChangeText, onSubmitEditing: () => setSubmitted(typed) },
  };
}

function Grid({ groups }: { groups: readonly SquareGroup[] }) {
  const navigation = useNavigation();
  const styles = useThemedStyles(createStyles);
  if (groups.length === 0) {
    return (
      <AppText variant="subhead" tone="tertiary" style={styles.empty}>
        暂时没有更多群了
      </AppText>
    );
  }
  return (
    <View style={styles.grid}>
      {groups.map(group => (
        <View key={group.groupId} style={styles.cell}>
          <SquareGroupCard
            group={group}
            onPress={({ groupId }) => navigation.navigate('GroupSquareDetail', { groupId })}
          />
        </View>
      ))}
    </View>
  );
}

const createStyles = ({ colors, spacing }: AppTheme) =>
  StyleSheet.create({
    fill: { flex: 1 },
    search: {
      flexDirection: 'row',
      alignItems: 'center',
      paddingHorizontal: spacing.space4,
      paddingBottom: spacing.space2,
      backgroundColor: colors.background.canvas,
    },
    notice: {
      flexDirection: 'row',
      alignItems: 'center',
      paddingLeft: spacing.space4,
      backgroundColor: colors.status.warningSoft,
    },
    content: { gap: spacing.space2, padding: spacing.space4 },
    rows: { gap: spacing.space3 },
    row: { flexDirection: 'row', gap: spacing.space3 },
    column: { flex: 1, gap: spacing.space3 },
    grid: { flexDirection: 'row', flexWrap: 'wrap', margin: -spacing.space3 / 2 },
    cell: { width: '50%', padding: spacing.space3 / 2 },
    empty: { padding: spacing.space8, textAlign: 'center' },
  });
