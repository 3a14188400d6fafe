import { useNavigation } from '@react-navigation/native';
import { useInfiniteQuery } from '@tanstack/react-query';
import { View } from 'react-native';
import { BannerCarousel } from '../../media/BannerCarousel';
import { BackButton, IconButton, Screen, ScreenHeader, useAppTheme } from '../../ui';
import { PostList } from './PostList';
import { feedQuery } from './queries';

/** The number by which the server knows the place of this page's banners. */
const BANNER_SCENE = 6;

export function CircleFeedScreen() {
  const navigation = useNavigation();
  const { spacing } = useAppTheme();
  return (
    <Screen safeArea={false}>
      <ScreenHeader
        title="圈子"
        left={<BackButton />}
        right={
          <>
            <IconButton
              icon="bell-outline"
              accessibilityLabel="圈子消息"
              onPress={() => navigation.navigate('CircleNotifications')}
            />
            <IconButton
              icon="camera-outline"
              accessibilityLabel="发布动态"
              onPress={() => navigation.navigate('CircleCompose')}
            />
          </>
        }
      />
      <PostList
        query={useInfiniteQuery(feedQuery)}
        emptyText="还没有动态，分享此刻吧"
        header={
          <View style={{ paddingHorizontal: spacing.space4 }}>
            <BannerCarousel scene={BANNER_SCENE} />
          </View>
        }
      />
    </Screen>
  );
}
