import { useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { articleQuery } from '../auth/articleApi';
import { logError } from '../core/log';
import { openCardUrl } from '../core/navigation/navigation';
import type { ScreenProps } from '../core/navigation/routes';
import { AppText, type AppTheme, Empty, QueryView, Screen, useThemedStyles } from '../ui';
import { subheading } from '../ui/accessibility';
import { HtmlText } from '../ui/text/HtmlText';

const FAILURE = '文章加载失败';

export function ArticleDetailScreen({ id }: ScreenProps<'ArticleDetail'>) {
  const styles = useThemedStyles(createStyles);
  const article = useQuery(articleQuery(id));
  useEffect(() => {
    if (article.error) logError('Fetch article error:', article.error);
  }, [article.error]);

  return (
    <Screen safeArea={false}>
      <QueryView query={article} failure={{ title: FAILURE, otherwise: '请检查网络连接后重试' }}>
        {found =>
          found ? (
            <ScrollView contentContainerStyle={styles.content}>
              <AppText variant="title2" {...subheading} style={styles.title}>
                {found.title}
              </AppText>
              <HtmlText html={found.content ?? ''} onLink={openCardUrl} />
            </ScrollView>
          ) : (
            <Empty title={FAILURE} />
          )
        }
      </QueryView>
    </Screen>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    content: { padding: spacing.space4, gap: spacing.space4 },
    title: { textAlign: 'center' },
  });
