import { StyleSheet, View } from 'react-native';
import { useOwnUsername } from '../../auth/ownUser';
import { ActionBar, AppText, type AppTheme, Button, useAction, useThemedStyles } from '../../ui';
import { chosen } from '../../ui/accessibility';
import { RESPONSES, type ScheduleEvent } from '../schedule';
import { useRespondSchedule } from '../scheduleQueries';

const TITLES = { accepted: '接受', tentative: '待定', declined: '拒绝' };

export function ResponseBar({ event: { id, attendees, isRecurring } }: { event: ScheduleEvent }) {
  const styles = useThemedStyles(createStyles);
  const ownId = useOwnUsername();
  const given = attendees.find(({ userId }) => userId === ownId)?.responseStatus;
  const answering = useAction(useRespondSchedule().mutateAsync, { failure: '应答失败' });
  return (
    <ActionBar>
      <View style={styles.bar}>
        <AppText variant="footnote" tone="tertiary">
          {isRecurring ? '我的应答（适用于整个系列）' : '我的应答'}
        </AppText>
        <View style={styles.row}>
          {RESPONSES.map(responseStatus => {
            const isGiven = responseStatus === given;
            return (
              <Button
                key={responseStatus}
                type="secondary"
                title={TITLES[responseStatus]}
                {...chosen(isGiven)}
                disabled={answering.isBusy}
                containerStyle={[styles.answer, isGiven && styles.given]}
                textStyle={isGiven && styles.givenTitle}
                onPress={() => answering.run({ id, responseStatus })}
              />
            );
          })}
        </View>
      </View>
    </ActionBar>
  );
}

const createStyles = ({ colors, spacing }: AppTheme) =>
  StyleSheet.create({
    bar: { gap: spacing.space2 },
    row: { flexDirection: 'row', gap: spacing.space2 },
    answer: { flex: 1, minWidth: 0 },
    given: { borderColor: colors.action.accent, backgroundColor: colors.action.accent },
    givenTitle: { color: colors.text.inverse },
  });
