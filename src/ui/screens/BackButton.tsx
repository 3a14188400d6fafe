import { useNavigation } from '@react-navigation/native';
import { IconButton } from '../controls/IconButton';

/** For the `left` of a header that a screen draws itself. */
export function BackButton({ onPress }: { onPress?(): void }) {
  const navigation = useNavigation();
  return (
    <IconButton
      icon="arrow-left"
      accessibilityLabel="返回"
      onPress={() => (onPress ?? navigation.goBack)()}
    />
  );
}
