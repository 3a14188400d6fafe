import { useEffect, useState } from 'react';
import { Animated, Image, PixelRatio } from 'react-native';
import { clamp } from '../../core/clamp';
import { pictureDetail } from '../../platform/media/pictureDetail';
import type { Size } from '../../platform/media/pictures.types';

interface Props {
  uri: string;
  /** Its pixels. */
  picture: Size;
  /** Of the area that the picture is fitted into. */
  size: Size;
  scale: Animated.Value;
}

/** In memory a picture takes four bytes for each, and Android draws none above 100 MiB. */
const MOST_PIXELS = 26_000_000;

/** What a picture has, not what an `Image` keeps of it. Nothing until that is known. */
export function usePixels(uri: string | undefined): Size {
  const [picture, setPicture] = useState({ width: 0, height: 0 });
  useEffect(() => {
    if (!uri) return;
    Image.getSize(
      uri,
      (width, height) => setPicture({ width, height }),
      () => {},
    );
  }, [uri]);
  return picture;
}

/** What the `Image` below leaves out of a large picture, for a closer look. */
export function Detail({ uri, picture, size, scale }: Props) {
  const shrunk =
    Math.max(picture.width / size.width, picture.height / size.height) / PixelRatio.get();
  if (!pictureDetail || shrunk <= 1 || picture.width * picture.height > MOST_PIXELS) return null;

  const { enlargement, resizeMethod } = pictureDetail;
  const [width, height] = [enlargement * size.width, enlargement * size.height];
  // Drawn at less than half its size it would flicker: there the coarse picture is the better one.
  const from = clamp(shrunk / 2, 1, 1.5);
  const opacity = scale.interpolate({
    inputRange: [from - 0.01, from],
    outputRange: [0, 1],
    extrapolate: 'clamp',
  });
  return (
    <Animated.Image
      source={{ uri }}
      resizeMode="contain"
      resizeMethod={resizeMethod}
      fadeDuration={0}
      style={{
        position: 'absolute',
        left: (size.width - width) / 2,
        top: (size.height - height) / 2,
        width,
        height,
        opacity,
        transform: [{ scale: 1 / enlargement }],
      }}
    />
  );
}
