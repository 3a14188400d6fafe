/** The popover over a message with what can be done to it. Its owner closes it after a choice. */
import { Pressable, StyleSheet, useWindowDimensions, View } from 'react-native';
import { AppText, type AppTheme, useAppTheme, useThemedStyles } from '../../ui';
import { Icon, type IconName } from '../../ui/icons/Icon';
import { Backdrop, Overlay } from '../../ui/overlays/Overlay';
import type { DisplayMessage } from '../displayMessage';
import { ARROW, type Frame, PANEL_PADDING, placePopover, ROW_GAP } from './popoverPlacement';

/** In this order. A new action is one line here and its handler at the owner's. */
const ACTIONS = [
  { label: '复制', icon: 'content-copy', handler: 'onCopy' },
  { label: '撤回', icon: 'undo', handler: 'onRecall', shownBy: 'showRecall' },
  { label: '删除', icon: 'delete', handler: 'onDelete' },
  { label: '引用', icon: 'reply', handler: 'onQuote' },
  { label: '多选', icon: 'checkbox-multiple-marked', handler: 'onMultiSelect' },
] as const satisfies readonly {
  label: string;
  icon: IconName;
  handler: `on${string}`;
  shownBy?: `show${string}`;
}[];

type Action = (typeof ACTIONS)[number];
type Handlers = Record<Action['handler'], (message: DisplayMessage) => void>;

interface MessageActionSheetProps extends Handlers {
  visible: boolean;
  message: DisplayMessage | null;
  /** The frame of the message's bubble. */
  position: Frame | null;
  showRecall: boolean;
  /** A tap beside the actions, the back key or Escape. */
  onClose(): void;
}

export function MessageActionSheet(props: MessageActionSheetProps) {
  const { visible, message, position, onClose } = props;
  const actions = ACTIONS.filter(action => !('shownBy' in action) || props[action.shownBy]);
  return (
    <Overlay visible={visible} title="消息操作" onClose={onClose} style={clearLayer}>
      {message && position && (
        <Panel
          actions={actions}
          bubble={position}
          onChoose={action => props[action.handler](message)}
        />
      )}
      <Backdrop onPress={onClose} />
    </Overlay>
  );
}

interface PanelProps {
  actions: readonly Action[];
  bubble: Frame;
  onChoose(action: Action): void;
}

/** Taps between the actions go through to the layer behind. */
function Panel({ actions, bubble, onChoose }: PanelProps) {
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const { left, top, width, cellWidth, arrow } = placePopover({
    bubble,
    window: useWindowDimensions(),
    actionCount: actions.length,
  });
  return (
    <View accessibilityViewIsModal style={[styles.panel, { left, top, width }]}>
      {actions.map(action => (
        <Pressable
          key={action.handler}
          accessibilityRole="button"
          accessibilityLabel={action.label}
          onPress={() => onChoose(action)}
          style={({ pressed }) => [styles.cell, { width: cellWidth }, pressed && styles.pressed]}
        >
          <Icon name={action.icon} color={colors.icon.inverse} />
          <AppText variant="caption" tone="inverse" numberOfLines={1}>
            {action.label}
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
    pressed: { opacity: 0.6 },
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
