import { useNavigation } from '@react-navigation/native';
import { Pressable, ScrollView, StyleSheet, View } from 'react-native';
import { AppText, type AppTheme, GroupedScreen, useThemedStyles } from '../ui';
import { Icon } from '../ui/icons/Icon';
import { useCardStyles } from './CardList';

const WAYS = [
  {
    title: '自定义创建',
    description: '从零开始配置人物',
    icon: 'account-edit-outline',
    route: 'PersonaCustomForm',
  },
  {
    title: '小说导入',
    description: '从小说中提取角色',
    icon: 'book-open-page-variant-outline',
    route: 'PersonaNovelImport',
  },
  {
    title: 'AI 助手',
    description: '会规划、会用工具、能交付结果的 Agent',
    icon: 'robot-outline',
    route: 'AssistantForm',
  },
] as const;

export function PersonaCreateScreen() {
  const navigation = useNavigation();
  const cards = useCardStyles();
  const styles = useThemedStyles(createStyles);
  return (
    <GroupedScreen safeArea={false}>
      <ScrollView contentContainerStyle={[cards.list, styles.centred]}>
        {WAYS.map(({ title, description, icon, route }) => (
          <Pressable
            key={route}
            accessibilityRole="button"
            onPress={() => navigation.navigate(route)}
            style={({ pressed }) => [cards.card, cards.row, pressed && cards.pressed]}
          >
            <View style={styles.icon}>
              <Icon name={icon} />
            </View>
            <View style={cards.fill}>
              <AppText variant="bodyMedium">{title}</AppText>
              <AppText variant="footnote" tone="tertiary">
                {description}
              </AppText>
            </View>
          </Pressable>
        ))}
      </ScrollView>
    </GroupedScreen>
  );
}

const createStyles = ({ colors, radii }: AppTheme) =>
  StyleSheet.create({
    centred: { flexGrow: 1, justifyContent: 'center' },
    icon: {
      width: 48,
      height: 48,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: radii.lg,
      backgroundColor: colors.background.accentSoft,
    },
  });
