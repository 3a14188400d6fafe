import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import type { ScreenProps } from '../../core/navigation/routes';
import {
  AboveKeyboard,
  AppText,
  Avatar,
  GroupedScreen,
  QueryView,
  SettingsSection,
  sidewaysStrip,
  Tag,
} from '../../ui';
import { subheading } from '../../ui/accessibility';
import { spacing } from '../../ui/theme/theme';
import { JoinBar } from './JoinBar';
import { useGroupSquareDetail } from './queries';
import { JOIN_MODE_LABELS, type SquareGroupDetail } from './records';

const SHOWN_MEMBERS = 8;

export function GroupSquareDetailScreen({ groupId, fromMatch }: ScreenProps<'GroupSquareDetail'>) {
  return (
    <GroupedScreen safeArea={false}>
      <QueryView query={useGroupSquareDetail(groupId)} failure={{ otherwise: '群详情加载失败' }}>
        {group => (
          <AboveKeyboard>
            <ScrollView contentContainerStyle={styles.content}>
              <Hero group={group} />
              <Card title="群公告">
                <AppText tone="secondary">{group.announcement || '暂无公告'}</AppText>
              </Card>
              <Card title="群简介">
                <AppText tone="secondary">{group.intro || '暂无简介'}</AppText>
              </Card>
              {group.members.length > 0 && <Members members={group.members} />}
            </ScrollView>
            <JoinBar group={{ ...group, groupId }} fromMatch={fromMatch} />
          </AboveKeyboard>
        )}
      </QueryView>
    </GroupedScreen>
  );
}

function Hero({ group }: { group: SquareGroupDetail }) {
  const { groupName, ownerNickname, joinMode } = group;
  return (
    <View style={styles.hero}>
      <Avatar isGroup noCache source={{ uri: group.avatar }} name={groupName} size={72} />
      <AppText variant="title2" numberOfLines={2} style={styles.name}>
        {groupName}
      </AppText>
      <AppText variant="subhead" tone="tertiary">
        {group.memberCount}人
      </AppText>
      <View accessible accessibilityLabel={`群主 ${ownerNickname}`.trim()} style={styles.row}>
        <Avatar circle noCache source={{ uri: group.ownerAvatar }} name={ownerNickname} size={24} />
        <AppText variant="subhead" tone="secondary" numberOfLines={1}>
          {ownerNickname || '群主'}
        </AppText>
        {!!ownerNickname && <Tag text="群主" tone="quiet" />}
      </View>
      {joinMode !== undefined && <Tag text={JOIN_MODE_LABELS[joinMode]} />}
    </View>
  );
}

const Members = ({ members }: Pick<SquareGroupDetail, 'members'>) => (
  <Card title="群成员">
    <ScrollView {...sidewaysStrip} contentContainerStyle={styles.row}>
      {members.slice(0, SHOWN_MEMBERS).map(({ userId, name, avatar }) => (
        <View key={userId} accessible accessibilityLabel={`成员 ${name}`}>
          <Avatar circle noCache source={{ uri: avatar }} name={name} />
        </View>
      ))}
    </ScrollView>
  </Card>
);

const Card = ({ title, children }: { title: string; children: ReactNode }) => (
  <SettingsSection>
    <View style={styles.card}>
      <AppText variant="headline" {...subheading}>
        {title}
      </AppText>
      {children}
    </View>
  </SettingsSection>
);

const styles = StyleSheet.create({
  content: { gap: spacing.space4, padding: spacing.space4 },
  hero: { alignItems: 'center', gap: spacing.space2, paddingVertical: spacing.space2 },
  name: { textAlign: 'center' },
  row: { flexDirection: 'row', alignItems: 'center', gap: spacing.space2 },
  card: { gap: spacing.space2, padding: spacing.space4 },
});
