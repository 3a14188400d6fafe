import type { ReactNode } from 'react';
import {
  type ColorValue,
  Image,
  type ImageStyle,
  type StyleProp,
  StyleSheet,
  Text,
  View,
  type ViewStyle,
} from 'react-native';
import { FileCacheType } from '../../storage/fileCache/fileCacheDAO';
import { useCachedPicture } from '../../storage/fileCache/useCachedPicture';
import { type AppTheme, palette, useAppTheme, useThemedStyles } from '../theme/theme';
import { gridLayout, pictureList, tileColor } from './avatarRules';

interface AvatarProps {
  source?: { uri?: string | null } | null;
  /** Gives the tile that stands for a missing picture its letter and colour. */
  name?: string | null;
  size?: number;
  circle?: boolean;
  borderWidth?: number;
  borderColor?: ColorValue;
  status?: 'online' | 'offline' | 'busy' | 'away';
  style?: StyleProp<ViewStyle>;
  /** The source may hold the pictures of several members, separated by commas. */
  isGroup?: boolean;
  /** The source is neither looked up in the file cache nor downloaded. */
  noCache?: boolean;
}

/** The picture of a person or group. It says nothing to screen readers: its caller does. */
export function Avatar({
  source,
  name,
  size = 40,
  circle = false,
  borderWidth = 0,
  borderColor,
  status,
  style,
  isGroup = false,
  noCache = false,
}: AvatarProps) {
  const styles = useThemedStyles(createStyles);
  const pictures = pictureList(source?.uri, isGroup);
  const [picture] = pictures;
  const isGrid = pictures.length > 1;
  const isCircle = circle && !isGrid;
  const fill = [styles.fill, isCircle && { borderRadius: size / 2 }];
  const tile = <InitialTile name={name ?? ''} size={size} style={fill} />;
  return (
    <View
      aria-hidden
      style={[
        styles.frame,
        { width: size, height: size, borderWidth },
        isCircle && { borderRadius: size / 2 },
        borderColor !== undefined && { borderColor },
        style,
      ]}
    >
      {isGrid && <PictureGrid pictures={pictures} size={size} noCache={noCache} />}
      {!isGrid && picture && (
        <Picture key={picture} uri={picture} noCache={noCache} style={fill} fallback={tile} />
      )}
      {!picture && tile}
      {status && (
        <View
          testID="avatar-status-dot"
          style={[
            styles.dot,
            styles[status],
            { width: size * 0.3, height: size * 0.3, borderRadius: size * 0.15 },
          ]}
        />
      )}
    </View>
  );
}

function PictureGrid(props: { pictures: readonly string[]; size: number; noCache: boolean }) {
  const { pictures, size, noCache } = props;
  const styles = useThemedStyles(createStyles);
  const { gap, cell, rows } = gridLayout(pictures, size);
  const cellStyle = [styles.cell, { width: cell, height: cell }];
  return (
    <View style={[styles.grid, { gap }]}>
      {rows.map((row, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a row is its place
        <View key={index} style={{ flexDirection: 'row', gap }}>
          {row.map((uri, column) => (
            <Picture
              // biome-ignore lint/suspicious/noArrayIndexKey: two members may share a picture
              key={`${column}:${uri}`}
              uri={uri}
              noCache={noCache}
              style={cellStyle}
              fallback={<View style={cellStyle} />}
            />
          ))}
        </View>
      ))}
    </View>
  );
}

interface PictureProps {
  uri: string;
  noCache?: boolean;
  style: StyleProp<ImageStyle>;
  fallback: ReactNode;
}

/** Keyed by its uri, so that each new one gets its own try. */
function Picture({ uri: address, noCache, style, fallback }: PictureProps) {
  const kind = FileCacheType.AVATAR;
  const { uri, hasFailed, onError } = useCachedPicture(address, { kind, noCache });
  if (hasFailed) return fallback;
  if (!uri) return <View style={style} />;
  return <Image source={{ uri }} resizeMode="cover" style={style} onError={onError} />;
}

/** A flag is two characters, each of which would show as a letter in a box. */
const INITIAL = /[\u{1f1e6}-\u{1f1ff}]{2}|./su;

function InitialTile(props: { name: string; size: number; style: StyleProp<ViewStyle> }) {
  const { colors } = useAppTheme();
  const [initial = '?'] = INITIAL.exec(props.name) ?? [];
  // The colours by name are the same in both themes, and so is the letter on them.
  const [fill, letter] = props.name
    ? [tileColor(props.name), palette.white]
    : [colors.action.accent, colors.text.inverse];
  return (
    <View style={[props.style, { backgroundColor: fill }]}>
      <Text
        allowFontScaling={false}
        style={{ fontSize: props.size * 0.4, fontWeight: '600', color: letter }}
      >
        {initial.toUpperCase()}
      </Text>
    </View>
  );
}

const createStyles = ({ colors, radii }: AppTheme) =>
  StyleSheet.create({
    frame: {
      borderRadius: radii.md,
      borderColor: colors.surface.primary,
      backgroundColor: colors.background.selected,
    },
    fill: {
      width: '100%',
      height: '100%',
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: radii.md,
    },
    grid: { flex: 1, alignItems: 'center', justifyContent: 'center' },
    cell: { borderRadius: radii.sm, backgroundColor: colors.background.selected },
    dot: {
      position: 'absolute',
      right: 0,
      bottom: 0,
      borderWidth: 2,
      borderColor: colors.surface.primary,
    },
    online: { backgroundColor: colors.status.success },
    offline: { backgroundColor: colors.icon.disabled },
    busy: { backgroundColor: colors.status.danger },
    away: { backgroundColor: colors.status.warning },
  });
