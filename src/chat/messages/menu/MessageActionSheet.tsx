/** The popover over a message with what can be done to it. Its owner closes it after a choice. */
import { Pressable, StyleSheet, useWindowDimensions, View } from 'react-native';
import { AppText, type AppTheme, useAppTheme, useThemedStyles } from '../../../ui';
import { Icon, type IconName } from '../../../ui/icons/Icon';
import { Backdrop, Overlay } from '../../../ui/overlays/Overlay';
import { useEdges } from '../../../ui/screens/roomBelow';
import { useTextScale } from '../../../ui/text/useTextScale';
import { ARROW, type Frame, PANEL_PADDING, placePopover, ROW_GAP } from './popoverPlacement';

interface Choice {
  label: string;
  icon: IconName;
  /** Shown in place of the label of what can't be chosen any more. */
  doneLabel?: string;
  onChoose(): void;
}

interface Props {
  choices: readonly Choice[];
  /** The frame of the message's bubble. */
  position: Frame;
  /** A tap beside the actions, the back key or Escape. */
  onClose(): void;
}

export function MessageActionSheet({ choices, position, onClose }: Props) {
  return (
    <Overlay visible title="消息操作" onClose={onClose} style={clearLayer}>
      <Panel choices={choices} position={position} />
      <Backdrop onPress={onClose} />
    </Overlay>
  );
}

/** Taps between the actions go through to the layer behind. */
function Panel({ choices, position }: Omit<Props, 'onClose'>) {
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const window = useWindowDimensions();
  const { bottom } = useEdges();
  const { left, top, width, cellWidth, arrow } = placePopover({
    bubble: position,
    window: { ...window, height: window.height - bottom },
    actionCount: choices.length,
    textScale: useTextScale(),
  });
  return (
    <View accessibilityViewIsModal style={[styles.panel, { left, top, width }]}>
      {choices.map(({ label, icon, doneLabel, onChoose }) => (
        <Pressable
          key={label}
          accessibilityRole="button"
          accessibilityLabel={label}
          disabled={doneLabel !== undefined}
          onPress={onChoose}
          style={({ pressed }) => [
            styles.cell,
            { width: cellWidth },
            (pressed || doneLabel !== undefined) && styles.dimmed,
          ]}
        >
          <Icon name={icon} color={colors.icon.inverse} />
          <AppText variant="caption" tone="inverse" numberOfLines={1}>
            {doneLabel ?? label}
          </AppText>
        </Pressable>
      ))}
      {arrow && (
        <View
          style={[
            styles.arrow,
            { left: arrow.left },
            arrow.edge === 'top' ? styles.arrowUp : styles.arrowDown,
          ]}
        />
      )}
    </View>
  );
}

const clearLayer = { backgroundColor: 'transparent' };

const createStyles = ({ colors, radii }: AppTheme) =>
  StyleSheet.create({
    panel: {
      position: 'absolute',
      zIndex: 1,
      flexDirection: 'row',
      flexWrap: 'wrap',
      rowGap: ROW_GAP,
      padding: PANEL_PADDING,
      borderRadius: radii.lg,
      backgroundColor: colors.action.primary,
      pointerEvents: 'box-none',
    },
    cell: { alignItems: 'center', gap: 6, paddingVertical: 10, borderRadius: radii.md },
    dimmed: { opacity: 0.5 },
    // A triangle: the coloured border between two clear ones. It overlaps the panel by 1.
    arrow: {
      position: 'absolute',
      borderLeftWidth: ARROW.width / 2,
      borderRightWidth: ARROW.width / 2,
      borderLeftColor: 'transparent',
      borderRightColor: 'transparent',
    },
    arrowUp: {
      top: 1 - ARROW.height,
      borderBottomWidth: ARROW.height,
      borderBottomColor: colors.action.primary,
    },
    arrowDown: {
      bottom: 1 - ARROW.height,
      borderTopWidth: ARROW.height,
      borderTopColor: colors.action.primary,
    },
  });
