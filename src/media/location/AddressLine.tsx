import { StyleSheet, View } from 'react-native';
import { AppText, useAppTheme } from '../../ui';
import { Icon } from '../../ui/icons/Icon';

export function AddressLine({ address, isSmall }: { address: string; isSmall?: boolean }) {
  const { colors } = useAppTheme();
  return (
    <View style={styles.line}>
      <Icon name="map-marker" size={isSmall ? 16 : 20} color={colors.action.danger} />
      <AppText
        variant={isSmall ? 'subhead' : 'body'}
        numberOfLines={2}
        // In a chat a long press asks for the message's menu.
        selectable={!isSmall}
        style={styles.address}
      >
        {address}
      </AppText>
    </View>
  );
}

const styles = StyleSheet.create({
  line: { flexShrink: 1, flexDirection: 'row', alignItems: 'center', gap: 4 },
  address: { flexShrink: 1 },
});
