import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { logAndThrow } from '../core/log';
import { pickSquarePhoto } from '../media/pick/pick';
import { uploadAvatar } from '../media/upload/avatar';
import { CachedImage } from '../media/views/CachedImage';
import { AppText, type AppTheme, LoadingSpinner, useAction, useThemedStyles } from '../ui';

const SQUARE_SIDE = 80;

export const pickPersonaAvatar = () => pickSquarePhoto(400);

interface AvatarTileProps {
  /** An address, or a file on this device. */
  uri: string;
  /** Stands in the tile until there is a picture. */
  placeholder: ReactNode;
  /** Makes it round. */
  diameter?: number;
  isBusy?: boolean;
  onPress(): void;
}

export function AvatarTile({ uri, placeholder, diameter, isBusy, onPress }: AvatarTileProps) {
  const styles = useThemedStyles(createStyles);
  const side = diameter ?? SQUARE_SIDE;
  const picture = uri ? <CachedImage uri={uri} style={StyleSheet.absoluteFill} /> : placeholder;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={uri ? '更换头像' : '上传头像'}
      aria-busy={isBusy}
      disabled={isBusy}
      onPress={onPress}
      style={styles.button}
    >
      <View style={[styles.tile, { width: side, height: side }, !!diameter && styles.round]}>
        {isBusy ? <LoadingSpinner /> : picture}
      </View>
      <AppText variant="footnote" tone="tertiary">
        {uri ? '点击更换头像' : '点击上传头像'}
      </AppText>
    </Pressable>
  );
}

/** The picture is uploaded as soon as it is picked; the form holds its address. */
export function useAvatarUpload(
  onUploaded: (url: string) => void,
  words: { failure: string; failureTitle?: string },
) {
  const { run, isBusy } = useAction(pickAndUpload, {
    ...words,
    onDone: url => url && onUploaded(url),
  });
  return { isBusy, onPress: () => run() };
}

async function pickAndUpload(): Promise<string | undefined> {
  const photo = await pickPersonaAvatar();
  return photo ? uploadAvatar(photo).catch(logAndThrow('Upload avatar error:')) : undefined;
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    button: {
      alignSelf: 'center',
      alignItems: 'center',
      gap: spacing.space2,
      marginBottom: spacing.space4,
    },
    tile: {
      alignItems: 'center',
      justifyContent: 'center',
      overflow: 'hidden',
      borderRadius: radii.lg,
      backgroundColor: colors.background.selected,
    },
    round: { borderRadius: radii.full },
  });
