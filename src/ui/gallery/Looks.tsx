import { StyleSheet, View } from 'react-native';
import { AntdIcon, AppIcon, AppText, Avatar, Badge, useAppTheme, useThemedStyles } from '..';
import { AgentIcon } from '../icons/AgentIcon';
import { ANTD_ICON_PATHS } from '../icons/antdIcons';
import glyphs from '../icons/glyphs.json';
import { Icon } from '../icons/Icon';
import type { TextTone, TextVariant } from '../text/AppText';
import type { AppTheme } from '../theme/theme';
import { portraits } from './pictures';
import { Sample } from './Sample';

const keys = <Name extends string>(record: Record<Name, unknown>) => Object.keys(record) as Name[];

export function Looks() {
  const { colors, typography } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  return (
    <>
      <Sample name="颜色">
        {keys(colors).map(group => (
          <View key={group} style={styles.swatches}>
            {Object.entries(colors[group]).map(([token, color]) => (
              <View key={token} style={styles.swatch}>
                <View style={[styles.color, { backgroundColor: color }]} />
                <AppText variant="tab" tone="tertiary">
                  {`${group}\n${token}`}
                </AppText>
              </View>
            ))}
          </View>
        ))}
      </Sample>
      <Sample name="AppText">
        {keys<TextVariant>(typography).map(variant => (
          <AppText key={variant} variant={variant}>
            {variant} 澄语让沟通更清楚
          </AppText>
        ))}
        {(['primary', 'secondary', 'tertiary', 'danger'] satisfies TextTone[]).map(tone => (
          <AppText key={tone} tone={tone}>
            {tone} 今天下午三点开会
          </AppText>
        ))}
        <View style={styles.inverse}>
          <AppText tone="inverse">inverse 今天下午三点开会</AppText>
        </View>
      </Sample>
      <Sample name="Icon" inRow>
        {keys(glyphs).map(name => (
          <Icon key={name} name={name} />
        ))}
      </Sample>
      <Sample name="AppIcon" inRow>
        {keys(ANTD_ICON_PATHS).map(name => (
          <AppIcon key={name} icon={name} gradient={['#1677ff', '#4096ff']} />
        ))}
        <AppIcon icon={{ family: 'agent', name: 'agent' }} gradient={['#722ed1', '#b37feb']} />
        <AppIcon
          icon={{ family: 'material', name: 'auto-awesome' }}
          gradient={['#13c2c2', '#5cdbd3']}
        />
        <AppIcon icon="star" gradient={['#fa8c16', '#ffc069']} size={40} radius={0} />
        <AntdIcon name="star" color={colors.icon.primary} />
        <AgentIcon color={colors.icon.primary} />
      </Sample>
      <Sample name="Avatar" inRow>
        <Avatar source={{ uri: portraits[1] }} />
        <Avatar
          source={{ uri: portraits[2] }}
          circle
          borderWidth={2}
          borderColor={colors.action.accent}
        />
        {['安然', '陈晨', '李明', '王芳', 'Zoe', '刘洋'].map(name => (
          <Avatar key={name} name={name} />
        ))}
        <Avatar />
        <Avatar source={{ uri: 'data:image/png;base64,broken' }} name="坏图" />
        {[2, 3, 4, 5, 7, 9].map(count => (
          <Avatar
            key={count}
            isGroup
            source={{ uri: portraits.slice(0, count).join(',') }}
            size={44}
          />
        ))}
        <Avatar name="在线" status="online" size={44} />
        <Avatar name="离线" status="offline" size={44} />
        <Avatar name="忙碌" status="busy" size={44} circle />
        <Avatar source={{ uri: portraits[3] }} status="away" size={44} circle />
      </Sample>
      <Sample name="Badge" inRow>
        <Badge />
        <Badge value={1} />
        <Badge value={99} />
        <Badge value={100} label="100 条未读" />
        <Badge value="新" />
      </Sample>
    </>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    swatches: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.space2 },
    swatch: { width: 78 },
    color: {
      height: 32,
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: colors.border.strong,
      borderRadius: radii.sm,
    },
    inverse: {
      padding: spacing.space2,
      borderRadius: radii.md,
      backgroundColor: colors.action.primary,
    },
  });
