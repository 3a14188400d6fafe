/** What stands in place of content that is missing, and how to get it. */
import {
  Image,
  type ImageSourcePropType,
  type StyleProp,
  StyleSheet,
  View,
  type ViewStyle,
} from 'react-native';
import { Button } from '../controls/Button';
import { Icon, type IconName } from '../icons/Icon';
import { AppText } from '../text/AppText';
import { type AppTheme, useAppTheme, useThemedStyles } from '../theme/theme';

interface EmptyProps {
  title?: string;
  description?: string;
  icon?: IconName;
  /** In place of the icon. */
  image?: ImageSourcePropType;
  imageSize?: number;
  /** The button is there when it has both a text and something to do. */
  buttonText?: string;
  onButtonPress?(): void;
  style?: StyleProp<ViewStyle>;
}

export function Empty({
  title = '暂无数据',
  description,
  icon = 'inbox-outline',
  image,
  imageSize = 120,
  buttonText,
  onButtonPress,
  style,
}: EmptyProps) {
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const square = { width: imageSize, height: imageSize };
  return (
    <View style={[styles.block, style]}>
      {image ? (
        <Image source={image} resizeMode="contain" style={square} />
      ) : (
        <View style={[styles.disc, square]}>
          <Icon name={icon} size={56} color={colors.icon.secondary} />
        </View>
      )}
      <AppText variant="bodyMedium" style={styles.title}>
        {title}
      </AppText>
      {!!description && (
        <AppText variant="subhead" tone="tertiary" style={styles.description}>
          {description}
        </AppText>
      )}
      {!!buttonText && onButtonPress && (
        <Button
          title={buttonText}
          onPress={onButtonPress}
          containerStyle={styles.button}
          textStyle={styles.buttonText}
        />
      )}
    </View>
  );
}

export function NetworkError(props: EmptyProps) {
  return (
    <Empty
      title="网络错误"
      description="网络连接失败，请检查网络设置"
      buttonText="重新加载"
      {...props}
    />
  );
}

export function SearchEmpty(props: EmptyProps) {
  return <Empty title="未找到相关内容" description="换个关键词试试" {...props} />;
}

export function MessageEmpty(props: EmptyProps) {
  return <Empty title="暂无消息" description="开始和好友聊天吧" {...props} />;
}

const createStyles = ({ colors, radii, spacing, typography }: AppTheme) =>
  StyleSheet.create({
    block: {
      flexGrow: 1,
      alignItems: 'center',
      justifyContent: 'center',
      padding: spacing.space6,
    },
    disc: {
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: radii.full,
      backgroundColor: colors.background.subtle,
    },
    title: { marginTop: spacing.space4, textAlign: 'center' },
    description: { marginTop: spacing.space1, textAlign: 'center' },
    button: { marginTop: spacing.space5 },
    buttonText: { ...typography.subhead, fontWeight: '500' },
  });
