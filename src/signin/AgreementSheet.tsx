import { useQuery } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { articleQuery } from '../auth/articleApi';
import { APP_CONFIG } from '../core/config';
import { logError } from '../core/log';
import { AppText, BottomSheet, LoadingState } from '../ui';
import { HtmlText } from '../ui/text/HtmlText';

const { serviceAgreement, privacyAgreement } = APP_CONFIG.articles;
const AGREEMENTS = {
  service: { title: '用户协议', article: serviceAgreement },
  privacy: { title: '隐私政策', article: privacyAgreement },
};

export type AgreementKind = keyof typeof AGREEMENTS;

export function AgreementSheet({ kind, onClose }: { kind: AgreementKind | null; onClose(): void }) {
  // The text stays while the sheet closes.
  const [shown, setShown] = useState(kind ?? 'service');
  if (kind && kind !== shown) setShown(kind);
  const agreement = AGREEMENTS[shown];
  const article = useQuery({
    ...articleQuery(agreement.article, { skipAuth: true }),
    enabled: kind !== null,
    retry: false,
  });
  useEffect(() => {
    if (article.error) logError('获取协议失败:', article.error);
  }, [article.error]);

  return (
    <BottomSheet
      visible={kind !== null}
      title={article.data?.title || agreement.title}
      onClose={onClose}
    >
      <ScrollView>
        <View style={{ minHeight: 240, padding: 16 }}>
          {article.isLoading ? (
            <LoadingState text="加载中..." />
          ) : article.data?.content ? (
            <HtmlText html={article.data.content} />
          ) : (
            <AppText tone="secondary">暂无内容</AppText>
          )}
        </View>
      </ScrollView>
    </BottomSheet>
  );
}
