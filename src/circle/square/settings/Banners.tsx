import { useEffect, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { useAuthStore } from '../../../auth/authStore';
import { logWarn } from '../../../core/log';
import { AppText, type AppTheme, useThemedStyles } from '../../../ui';
import { Icon } from '../../../ui/icons/Icon';
import { loadMeetProfile } from '../../meet/meetProfile';
import { ProfileSetupSheet } from './ProfileSetupSheet';

/** There until the user has given a birthday, here or anywhere else. */
export function BirthdayBanner() {
  const styles = useThemedStyles(createStyles);
  const isKnown = useAuthStore(state => !!state.user?.birthday);
  const [isAsking, setIsAsking] = useState(false);
  const close = () => setIsAsking(false);
  useEffect(() => {
    if (!isKnown) loadMeetProfile().catch(error => logWarn('[square] No birthday:', error));
  }, [isKnown]);

  return (
    <>
      {!isKnown && (
        <Pressable
          accessibilityRole="button"
          style={[styles.banner, styles.warning]}
          onPress={() => setIsAsking(true)}
        >
          <AppText variant="subhead" style={styles.text}>
            设置生日，为本群匹配相同年龄层的用户
          </AppText>
          <Icon name="chevron-right" size={20} />
        </Pressable>
      )}
      <ProfileSetupSheet visible={isAsking} onClose={close} onSaved={close} />
    </>
  );
}

export function TakenDownBanner({ reason }: { reason: string }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={[styles.banner, styles.danger]}>
      <AppText aria-live="polite" variant="subhead" tone="danger" style={styles.text}>
        已被平台下架：{reason || '该群已被平台下架，请联系运营'}
      </AppText>
    </View>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    banner: {
      flexDirection: 'row',
      alignItems: 'center',
      padding: spacing.space3,
      borderRadius: radii.lg,
    },
    warning: { backgroundColor: colors.status.warningSoft },
    danger: { backgroundColor: colors.status.dangerSoft },
    text: { flex: 1 },
  });
