import { useContext } from 'react';
import { StyleSheet, View, type ViewProps } from 'react-native';
import { type AppTheme, useThemedStyles } from '../theme/theme';
import { RoomBelow, useEdges } from './roomBelow';

interface ScreenProps extends ViewProps {
  /** Takes the background of grouped lists and settings. */
  grouped?: boolean;
  /** Off below a header, which keeps the content clear of the status bar itself. */
  safeArea?: boolean;
  /** Lets the content reach the bottom edge, where it keeps clear of the system's bar by itself. */
  reachesEdge?: boolean;
}

/** A page. Whatever stands or scrolls on it ends above the system's bar. */
export function Screen({
  grouped = false,
  safeArea = true,
  reachesEdge = false,
  style,
  ...rest
}: ScreenProps) {
  const styles = useThemedStyles(createStyles);
  const { top, right, bottom, left } = useEdges();
  const given = useContext(RoomBelow);
  const endsAbove = !reachesEdge && given === null;
  return (
    <RoomBelow value={endsAbove ? bottom : given}>
      <View
        style={[
          styles.page,
          grouped && styles.grouped,
          safeArea && { paddingTop: top, paddingRight: right, paddingLeft: left },
          endsAbove && { paddingBottom: bottom },
          style,
        ]}
        {...rest}
      />
    </RoomBelow>
  );
}

export function GroupedScreen(props: ScreenProps) {
  return <Screen grouped {...props} />;
}

const createStyles = ({ colors }: AppTheme) =>
  StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.background.canvas },
    grouped: { backgroundColor: colors.background.grouped },
  });
