import { useIsFocused, useNavigation } from '@react-navigation/native';
import type { ReactNode } from 'react';
import { ScrollView, StatusBar, StyleSheet, View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { useAuthStore } from '../../auth/authStore';
import { BannerCarousel } from '../../media/BannerCarousel';
import { AppText, Avatar, Button, IconButton, LoadingSpinner } from '../../ui';
import { immersiveColors, spacing } from '../../ui/theme/theme';
import { NightSky } from '../artwork';
import type { MeetPeer } from './meetApi';
import { ProfileForm } from './ProfileForm';
import { type Phase, useMeet } from './useMeet';
import { PulsingRing, ScanningTitle, TimeWaited } from './Waiting';

/** The number by which the server knows the place of this page's banners. */
const BANNER_SCENE = 4;

export function MeetScreen() {
  const navigation = useNavigation();
  const { phase, start } = useMeet();
  return (
    <View style={styles.screen}>
      {useIsFocused() && <StatusBar barStyle="light-content" />}
      <NightSky />
      <SafeAreaView style={styles.fill}>
        <View style={styles.header}>
          <IconButton
            icon="arrow-left"
            accessibilityLabel="返回"
            color={immersiveColors.text}
            onPress={() => navigation.goBack()}
          />
        </View>
        <ScrollView contentContainerStyle={styles.content}>
          <Content phase={phase} start={start} />
        </ScrollView>
      </SafeAreaView>
    </View>
  );
}

function Content({ phase, start }: { phase: Phase; start(): void }) {
  switch (phase.status) {
    case 'loading':
      return <LoadingSpinner size="large" />;
    case 'form':
      return <ProfileForm onSaved={start} />;
    case 'limit':
      return <AppText style={styles.text}>今日奇遇已达上限。生活中还有更多奇遇在等你哦~</AppText>;
    case 'failed':
      return (
        <View style={styles.column}>
          <Outcome title="奇遇匹配失败" text={phase.reason} />
          <WhiteButton title="再奇遇一次" onPress={start} />
        </View>
      );
    case 'matched':
      return <Matched peer={phase.peer} onAgain={start} />;
    case 'starting':
    case 'waiting':
      return (
        <Pair other={<PulsingRing />}>
          <ScanningTitle text="奇遇匹配进行中..." />
          <TimeWaited />
          <AppText variant="footnote" style={styles.hint}>
            匹配成功后会自动添加好友，离开页面仍会继续为你匹配
          </AppText>
        </Pair>
      );
  }
}

function Matched({ peer, onAgain }: { peer: MeetPeer; onAgain(): void }) {
  const navigation = useNavigation();
  const name = peer.nickname ?? '新朋友';
  const openChat = () => navigation.navigate('ChatRoom', { sessionId: peer.userId, name });
  return (
    <Pair other={<Portrait name={name} avatar={peer.avatar} />}>
      <Outcome title="奇遇匹配成功" text="你们已互为好友，去打个招呼吧" />
      <View style={styles.buttons}>
        <WhiteButton title="再奇遇一次" isOutlined onPress={onAgain} />
        <WhiteButton title="开始聊天" onPress={openChat} />
      </View>
    </Pair>
  );
}

/** The user beside the other, or beside the place that is kept for them. */
function Pair({ other, children }: { other: ReactNode; children: ReactNode }) {
  const user = useAuthStore(state => state.user);
  return (
    <>
      <BannerCarousel scene={BANNER_SCENE} />
      <View style={[styles.column, styles.fill]}>
        <View style={styles.pair}>
          <Portrait name={user?.nickname || user?.name || '我'} avatar={user?.avatar} />
          <View style={styles.place}>{other}</View>
        </View>
        {children}
      </View>
    </>
  );
}

const Portrait = ({ name, avatar }: { name: string; avatar?: string | null }) => (
  <View style={styles.place}>
    <Avatar circle source={{ uri: avatar }} name={name} size={92} />
    <AppText numberOfLines={1} style={styles.text}>
      {name}
    </AppText>
  </View>
);

const Outcome = ({ title, text }: { title: string; text: string }) => (
  <>
    <AppText variant="title1" role="alert" style={styles.text}>
      {title}
    </AppText>
    <AppText style={styles.hint}>{text}</AppText>
  </>
);

/** The sky is dark in both themes. */
function WhiteButton(props: { title: string; isOutlined?: boolean; onPress(): void }) {
  const { isOutlined, ...button } = props;
  return (
    <Button
      {...button}
      size="large"
      containerStyle={[styles.button, !isOutlined && styles.filled]}
      textStyle={{ color: isOutlined ? immersiveColors.text : immersiveColors.background }}
    />
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: immersiveColors.background },
  fill: { flexGrow: 1, flexShrink: 1 },
  header: { minHeight: 56, flexDirection: 'row', alignItems: 'center', padding: spacing.space2 },
  content: {
    flexGrow: 1,
    justifyContent: 'center',
    gap: spacing.space6,
    padding: spacing.space4,
    paddingBottom: 96,
  },
  column: { alignItems: 'center', justifyContent: 'center', gap: spacing.space3 },
  pair: { flexDirection: 'row', gap: spacing.space6, marginBottom: spacing.space6 },
  place: { width: 120, alignItems: 'center', gap: spacing.space2 },
  text: { color: immersiveColors.text, textAlign: 'center' },
  hint: { color: immersiveColors.textMuted, textAlign: 'center' },
  buttons: { flexDirection: 'row', gap: spacing.space2, marginTop: spacing.space4 },
  button: {
    minWidth: 140,
    borderWidth: 1,
    borderColor: immersiveColors.text,
    backgroundColor: 'transparent',
  },
  filled: { backgroundColor: immersiveColors.text },
});
