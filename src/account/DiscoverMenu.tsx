import { useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { StyleSheet, View } from 'react-native';
import { useYouthModeRestriction } from '../core/device/youthModeRestriction';
import { useRefetchOnFocus } from '../core/query/useRefetchOnFocus';
import { circleUnreadQuery } from '../im/circle/circleApi';
import { AppText, ListRow, RowSection, useAppTheme } from '../ui';
import { Icon } from '../ui/icons/Icon';

/** The rows that lead to what others share, and to what the user has kept. */
export function DiscoverMenu() {
  const navigation = useNavigation();
  const { isFeatureAllowed } = useYouthModeRestriction();
  return (
    <RowSection leadingWidth={24}>
      {isFeatureAllowed('CIRCLE') && <CircleRow />}
      <ListRow
        title="收藏"
        leading={<Icon name="star-outline" />}
        onPress={() => navigation.navigate('Favorite')}
      />
      <ListRow
        title="奇遇"
        leading={<Icon name="creation" />}
        trailing={<Hint text="遇见有趣的人" />}
        onPress={() => navigation.navigate('Meet')}
      />
      {isFeatureAllowed('GROUP_SQUARE') && (
        <ListRow
          title="群组广场"
          leading={<Icon name="account-group-outline" />}
          trailing={<Hint text="发现新鲜群组" />}
          onPress={() => navigation.navigate('GroupSquare')}
        />
      )}
    </RowSection>
  );
}

function CircleRow() {
  const navigation = useNavigation();
  const { colors } = useAppTheme();
  // No push tells of it, so it is asked whenever the tab comes to the front.
  const query = useQuery(circleUnreadQuery);
  useRefetchOnFocus(query);
  const { data: unread = 0 } = query;
  return (
    <ListRow
      title="圈子"
      accessibilityLabel={unread > 0 ? '圈子，有新消息' : undefined}
      leading={<Icon name="camera-iris" />}
      trailing={
        unread > 0 && <View style={[styles.dot, { backgroundColor: colors.status.danger }]} />
      }
      onPress={() => navigation.navigate('CircleFeed')}
    />
  );
}

const Hint = ({ text }: { text: string }) => (
  <AppText variant="subhead" tone="tertiary">
    {text}
  </AppText>
);

const styles = StyleSheet.create({ dot: { width: 8, height: 8, borderRadius: 4 } });
