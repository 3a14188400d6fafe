import { Children, type ReactNode, useContext } from 'react';
import { StyleSheet, View } from 'react-native';
import { SharedRow } from '../controls/Button';
import { type AppTheme, useThemedStyles } from '../theme/theme';
import { RoomBelow, useEdges } from './roomBelow';

/** The white bar at the bottom edge. Its buttons share the width; the main one comes last. */
export function ActionBar({ children }: { children: ReactNode }) {
  const styles = useThemedStyles(createStyles);
  const { bottom } = useEdges();
  const below = useContext(RoomBelow);
  return (
    // Its ground reaches down to the edge, over the room that is left free there.
    <View style={[styles.bar, { marginBottom: -(below ?? 0), paddingBottom: below ?? bottom }]}>
      <SharedRow value>
        <View style={styles.row}>
          {Children.map(children, child => child && <View style={styles.place}>{child}</View>)}
        </View>
      </SharedRow>
    </View>
  );
}

const createStyles = ({ colors, spacing }: AppTheme) =>
  StyleSheet.create({
    bar: {
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.border.default,
      backgroundColor: colors.surface.primary,
    },
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      // With more, two large buttons would not fit the narrowest phone.
      gap: spacing.space2,
      paddingHorizontal: spacing.space4,
      paddingVertical: spacing.space3,
    },
    place: { flex: 1 },
  });
