import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import {
  AppText,
  Avatar,
  Badge,
  Button,
  Divider,
  ListRow,
  RowSection,
  SectionHeader,
  SettingsRow,
  SettingsSection,
  SwitchRow,
  useThemedStyles,
} from '..';
import type { AppTheme } from '../theme/theme';

export function Rows() {
  const styles = useThemedStyles(createStyles);
  const [isMuted, setMuted] = useState(true);
  const ignore = () => {};
  return (
    <>
      <ListRow title="只有标题" />
      <Divider />
      <ListRow
        title="产品讨论组，一个名字长得一行写不下的群聊"
        subtitle="王芳：明天的评审改到下午三点，请大家提前把材料放进共享文件夹，会后我来整理纪要并发给每个人"
        leading={<Avatar name="产品" size={44} />}
        trailing={<Badge value={5} />}
        onPress={ignore}
      />
      <Divider style={{ marginLeft: 72 }} />
      <ListRow title="选中" selected leading={<Avatar name="安然" />} onPress={ignore} />
      <ListRow title="停用" disabled onPress={ignore} />
      <ListRow title="退出群聊" danger onPress={ignore} showChevron={false} />
      <View style={styles.grouped}>
        <SectionHeader
          title="SectionHeader"
          action={<Button size="small" type="ghost" title="全部" />}
        />
        <RowSection title="账号与安全">
          <SettingsRow label="手机号" value="138 0000 0000" onPress={ignore} />
          <SettingsRow label="修改密码" onPress={ignore} />
          <SettingsRow
            label="当前版本"
            trailing={
              <AppText variant="subhead" tone="tertiary">
                2.0.0
              </AppText>
            }
          />
        </RowSection>
        <RowSection title="通知">
          <SwitchRow label="消息免打扰" value={isMuted} onValueChange={setMuted} />
          <SwitchRow
            label="声音"
            description="收到新消息时播放提示音"
            value={!isMuted}
            onValueChange={value => setMuted(!value)}
          />
          <SwitchRow label="停用" value disabled onValueChange={ignore} />
        </RowSection>
        <SettingsSection>
          <SettingsRow label="退出登录" danger onPress={ignore} />
        </SettingsSection>
      </View>
    </>
  );
}

const createStyles = ({ colors, spacing }: AppTheme) =>
  StyleSheet.create({
    grouped: {
      gap: spacing.space4,
      padding: spacing.space4,
      backgroundColor: colors.background.grouped,
    },
  });
