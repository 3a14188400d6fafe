import { View } from 'react-native';
import { Icon, isIconName } from '../../ui/icons/Icon';
import { palette } from '../../ui/theme/colors';

const GROUNDS = ['#1677ff', '#08979c', '#fa8c16', '#722ed1', '#389e0d'];

/** The square of an entry; its colour comes from its place in the group. */
export function AppGlyph(props: { icon: string | undefined; index: number; size: number }) {
  const { icon = '', index, size } = props;
  return (
    <View
      style={{
        width: size,
        height: size,
        alignItems: 'center',
        justifyContent: 'center',
        borderRadius: Math.round(size * 0.24),
        backgroundColor: GROUNDS[index % GROUNDS.length],
      }}
    >
      <Icon
        name={isIconName(icon) ? icon : 'view-grid-outline'}
        size={Math.round(size * 0.55)}
        color={palette.white}
      />
    </View>
  );
}
