import type { ReactNode } from 'react';
import { Image, type ImageStyle, type StyleProp, View } from 'react-native';
import { useCachedPicture } from '../../storage/fileCache/useCachedPicture';

interface Props {
  /** A remote address or a local file. */
  uri: string;
  /** A smaller rendition, shown in its place. */
  thumbnailUri?: string;
  /** The cache's own thumbnail will do, which is still and has no transparency. */
  isSmall?: boolean;
  style: StyleProp<ImageStyle>;
  resizeMode?: 'contain' | 'cover';
  /** In place of a picture that can't be loaded; by default its space stays empty. */
  fallback?: ReactNode;
}

/** A picture through the file cache: once seen, it is there without a network. */
export function CachedImage(props: Props) {
  const { isSmall, style, resizeMode = 'contain', fallback } = props;
  const { uri, hasFailed, onError } = useCachedPicture(props.thumbnailUri || props.uri, {
    isSmall,
    original: props.uri,
  });
  if (hasFailed && fallback) return fallback;
  if (!uri) return <View style={style} />;
  return <Image source={{ uri }} resizeMode={resizeMode} style={style} onError={onError} />;
}
