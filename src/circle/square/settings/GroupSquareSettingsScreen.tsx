import { StyleSheet, View } from 'react-native';
import type { ScreenProps } from '../../../core/navigation/routes';
import {
  AppText,
  Button,
  FormColumn,
  GroupedScreen,
  Labelled,
  QueryView,
  SegmentedControl,
  SettingsSection,
  SwitchRow,
  Textarea,
} from '../../../ui';
import { spacing } from '../../../ui/theme/theme';
import { useGroupSquareMine } from '../queries';
import {
  JOIN_MODE_OPTIONS,
  JoinMode,
  ListingStatus,
  LONGEST_SQUARE_TEXT,
  type SquareGroupSettings,
} from '../records';
import { BirthdayBanner, TakenDownBanner } from './Banners';
import { Mistake } from './Mistake';
import { Questions } from './Questions';
import { useListing } from './useListing';

export function GroupSquareSettingsScreen({ groupId }: ScreenProps<'GroupSquareSettings'>) {
  return (
    <GroupedScreen safeArea={false}>
      <QueryView query={useGroupSquareMine(groupId)} failure={{ otherwise: '配置加载失败' }}>
        {settings => <Settings key={groupId} groupId={groupId} settings={settings} />}
      </QueryView>
    </GroupedScreen>
  );
}

function Settings({ groupId, settings }: { groupId: string; settings: SquareGroupSettings }) {
  const { form, edit, list, isBusy, ...listing } = useListing(groupId, settings);
  const isTakenDown = settings.status === ListingStatus.takenDown;
  return (
    <FormColumn>
      <BirthdayBanner />
      {isTakenDown && <TakenDownBanner reason={settings.offReason} />}
      <Statistics settings={settings} />
      <SettingsSection>
        <SwitchRow
          label="开放到广场"
          value={listing.isListed}
          disabled={isBusy || isTakenDown}
          onValueChange={list}
        />
      </SettingsSection>
      <SettingsSection>
        <View style={styles.fields}>
          <Labelled label="入群方式">
            <SegmentedControl
              value={form.joinMode}
              options={JOIN_MODE_OPTIONS}
              onChange={joinMode => isTakenDown || edit({ joinMode })}
            />
          </Labelled>
          <Textarea
            label="广场简介"
            placeholder="向广场访客介绍一下这个群（选填）"
            maxLength={LONGEST_SQUARE_TEXT}
            editable={!isTakenDown}
            value={form.intro}
            onChangeText={intro => edit({ intro })}
          />
          {listing.nameMistake && <Mistake text={listing.nameMistake} style={styles.hint} />}
          {form.joinMode === JoinMode.quiz && (
            <Questions
              questions={form.questions}
              editable={!isTakenDown}
              onChange={questions => edit({ questions })}
            />
          )}
        </View>
      </SettingsSection>
      {listing.error && <Mistake text={listing.error} />}
      <Button
        size="large"
        title="保存"
        disabled={isTakenDown}
        loading={isBusy}
        onPress={() => list(true)}
      />
    </FormColumn>
  );
}

function Statistics({ settings }: { settings: SquareGroupSettings }) {
  const figures = {
    曝光数: settings.exposureCount,
    申请数: settings.applyCount,
    加入数: settings.joinCount,
    火热榜排名: settings.hotRank ?? '—',
  };
  return (
    <SettingsSection>
      <View style={styles.figures}>
        {Object.entries(figures).map(([label, figure]) => (
          <View
            key={label}
            accessible
            accessibilityLabel={`${label} ${figure}`}
            style={styles.figure}
          >
            <AppText variant="title2">{figure}</AppText>
            <AppText variant="caption" tone="tertiary">
              {label}
            </AppText>
          </View>
        ))}
      </View>
    </SettingsSection>
  );
}

const styles = StyleSheet.create({
  // Each field brings its distance to what follows.
  fields: { padding: spacing.space4, paddingBottom: 0 },
  hint: { marginBottom: spacing.space4 },
  figures: { flexDirection: 'row', paddingVertical: spacing.space4 },
  figure: { flex: 1, alignItems: 'center', gap: spacing.space1 },
});
