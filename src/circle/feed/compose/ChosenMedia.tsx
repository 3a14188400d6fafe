import { Pressable, StyleSheet, View } from 'react-native';
import { MOST_PICTURES } from '../../../im/circle/records';
import type { PickedMedia } from '../../../media/pick/pick';
import { discardPickedCopy } from '../../../media/pick/pickedCopy';
import { CachedImage } from '../../../media/views/CachedImage';
import { type AppTheme, useAppTheme, useThemedStyles } from '../../../ui';
import { Icon } from '../../../ui/icons/Icon';
import { immersiveColors } from '../../../ui/theme/theme';
import { VideoMarks } from '../VideoMarks';
import { VideoStill } from './VideoStill';

interface Props {
  media: readonly PickedMedia[];
  onChange(media: readonly PickedMedia[]): void;
  onPick(): void;
  /** While they are being sent, or others are on their way. */
  isLocked: boolean;
}

export function ChosenMedia({ media, onChange, onPick, isLocked }: Props) {
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const remove = (item: PickedMedia) => {
    onChange(media.filter(other => other !== item));
    void discardPickedCopy(item.uri);
  };
  return (
    <View style={styles.row}>
      {media.map(item => (
        <View key={item.uri} style={[styles.tile, styles.chosen]}>
          {item.kind === 'video' ? (
            <>
              <VideoStill path={item.uri} />
              <VideoMarks badge="视频" />
            </>
          ) : (
            <CachedImage uri={item.uri} resizeMode="cover" style={StyleSheet.absoluteFill} />
          )}
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={`移除 ${item.fileName}`}
            disabled={isLocked}
            hitSlop={10}
            style={styles.remove}
            onPress={() => remove(item)}
          >
            <Icon name="close" size={16} color={immersiveColors.text} />
          </Pressable>
        </View>
      ))}
      {media.length < MOST_PICTURES && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="选择图片或视频"
          disabled={isLocked}
          style={[styles.tile, styles.add]}
          onPress={onPick}
        >
          <Icon name="plus" size={28} color={colors.icon.secondary} />
        </Pressable>
      )}
    </View>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    row: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.space2 },
    tile: { width: 90, height: 90, borderRadius: radii.md },
    chosen: { overflow: 'hidden', backgroundColor: colors.background.selected },
    add: {
      alignItems: 'center',
      justifyContent: 'center',
      borderWidth: 1,
      borderStyle: 'dashed',
      borderColor: colors.border.strong,
    },
    remove: {
      position: 'absolute',
      top: spacing.space1,
      right: spacing.space1,
      padding: spacing.space1,
      borderRadius: radii.full,
      backgroundColor: immersiveColors.overlay,
    },
  });
