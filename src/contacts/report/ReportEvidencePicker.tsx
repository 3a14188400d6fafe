import { Image, Pressable, StyleSheet, View } from 'react-native';
import { discardPickedCopy } from '../../media/pick/pickedCopy';
import { useShownUri } from '../../storage/fileCache/shownFiles';
import { type AppTheme, useAppTheme, useThemedStyles } from '../../ui';
import { Icon } from '../../ui/icons/Icon';
import { immersiveColors } from '../../ui/theme/theme';
import { type Evidence, MAX_EVIDENCE } from './submitReport';

interface Props {
  pictures: readonly Evidence[];
  onChange(pictures: readonly Evidence[]): void;
  onPick(): void;
  /** While they are being sent, or others are on their way. */
  isLocked: boolean;
}

export function ReportEvidencePicker({ pictures, onChange, onPick, isLocked }: Props) {
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const remove = (picture: Evidence) => {
    onChange(pictures.filter(other => other !== picture));
    void discardPickedCopy(picture.uri);
  };
  return (
    <View style={styles.row}>
      {pictures.map((picture, place) => (
        <View key={picture.uri} style={styles.tile}>
          <Thumbnail picture={picture} />
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={`删除证据${place + 1}`}
            disabled={isLocked}
            onPress={() => remove(picture)}
            style={styles.remove}
          >
            <View style={styles.cross}>
              <Icon name="close" size={16} color={immersiveColors.text} />
            </View>
          </Pressable>
        </View>
      ))}
      {pictures.length < MAX_EVIDENCE && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="添加证据截图"
          disabled={isLocked}
          onPress={onPick}
          style={({ pressed }) => [styles.tile, pressed && styles.pressed]}
        >
          <Icon name="plus" size={28} color={colors.icon.secondary} />
        </Pressable>
      )}
    </View>
  );
}

function Thumbnail({ picture }: { picture: Evidence }) {
  const uri = useShownUri(picture.uri, { ...picture, isSmall: true });
  return uri ? <Image source={{ uri }} style={StyleSheet.absoluteFill} /> : null;
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    row: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.space2 },
    tile: {
      width: 90,
      height: 90,
      alignItems: 'center',
      justifyContent: 'center',
      overflow: 'hidden',
      borderRadius: radii.md,
      backgroundColor: colors.background.selected,
    },
    pressed: { opacity: 0.6 },
    remove: {
      position: 'absolute',
      top: 0,
      right: 0,
      width: 44,
      height: 44,
      alignItems: 'flex-end',
      padding: spacing.space1,
    },
    cross: { padding: 2, borderRadius: radii.full, backgroundColor: colors.overlay.strong },
  });
