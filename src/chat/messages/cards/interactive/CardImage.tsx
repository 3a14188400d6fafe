import { useState } from 'react';
import { Image, type ImageStyle, type StyleProp, StyleSheet, View } from 'react-native';
import { getCurrentConfig } from '../../../../core/config';
import { useAppTheme } from '../../../../ui';
import { Icon } from '../../../../ui/icons/Icon';

interface Props {
  /** Without one, the service's default picture is drawn. */
  address?: string;
  label?: string;
  /** Gives the picture its size; it is cropped to that. */
  style: StyleProp<ImageStyle>;
}

export function CardImage({ address = getCurrentConfig().defaultPictureUrl, label, style }: Props) {
  const { colors } = useAppTheme();
  const [failedAddress, setFailedAddress] = useState<string>();
  const ground = { backgroundColor: colors.background.selected };
  if (address === failedAddress) {
    return (
      <View role="img" aria-label={label} style={[style, styles.missing, ground]}>
        <Icon name="image-off-outline" size={20} color={colors.icon.disabled} />
      </View>
    );
  }
  return (
    <Image
      source={{ uri: address }}
      accessibilityLabel={label}
      resizeMode="cover"
      onError={() => setFailedAddress(address)}
      style={[style, ground]}
    />
  );
}

const styles = StyleSheet.create({ missing: { alignItems: 'center', justifyContent: 'center' } });
