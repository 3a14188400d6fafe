import { useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { articleQuery } from '../auth/articleApi';
import { logError } from '../core/log';
import { openCardUrl } from '../core/navigation/navigation';
import type { ScreenProps } from '../core/navigation/routes';
import { AppText, type AppTheme, Empty, LoadingState, Screen, useThemedStyles } from '../ui';
import { HtmlText } from '../ui/text/HtmlText';

export function ArticleDetailScreen({ id }: ScreenProps<'ArticleDetail'>) {
  const styles = useThemedStyles(createStyles);
  const article = useQuery(articleQuery(id));
  useEffect(() => {
    if (article.error) logError('Fetch article error:', article.error);
  }, [article.error]);

  return (
    <Screen safeArea={false}>
      {article.isLoading && <LoadingState text="加载中..." style={styles.fill} />}
      {article.data && (
        <ScrollView contentContainerStyle={styles.content}>
          <AppText variant="title2" accessibilityRole="header" style={styles.title}>
            {article.data.title}
          </AppText>
          <HtmlText html={article.data.content ?? ''} onLink={openCardUrl} />
        </ScrollView>
      )}
      {!article.isLoading && !article.data && <Empty title="文章加载失败" />}
    </Screen>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    fill: { flex: 1 },
    content: { padding: spacing.space4, gap: spacing.space4 },
    title: { textAlign: 'center' },
  });
