import { useQuery } from '@tanstack/react-query';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import type { RatingCardExtra } from '../../../core/messages/cards';
import { useCsStore } from '../../../im/customerService/csStore';
import { lookUpRating, rateSession, STARS } from '../../../im/customerService/ratings';
import { showAlert } from '../../../platform/dialogs/alert';
import { AppText, type AppTheme, useAction, useThemedStyles } from '../../../ui';
import { CardPanel, CardPerson } from './CardPanel';

export function CsEvaluateCard({ card }: { card: RatingCardExtra }) {
  const styles = useThemedStyles(createStyles);
  const { rating, isOpen, rate } = useRating(card.csSessionId);
  return (
    <CardPanel>
      <CardPerson avatar={card.agentAvatar} name="客" title="请为本次服务评价">
        <AppText variant="footnote" tone="tertiary" numberOfLines={1}>
          {card.agentName ? `客服 ${card.agentName} 为您服务` : '澄语客服为您服务'}
        </AppText>
      </CardPerson>
      <View style={styles.stars}>
        {STARS.map(stars => (
          <Pressable
            key={stars}
            accessibilityRole="button"
            accessibilityLabel={`评分 ${stars} 星`}
            disabled={!isOpen}
            onPress={() => rate(stars)}
            style={styles.starButton}
          >
            <Text style={[styles.star, stars <= rating && styles.givenStar]}>★</Text>
          </Pressable>
        ))}
      </View>
      {rating > 0 && (
        <AppText variant="footnote" tone="tertiary" style={styles.thanks}>
          感谢您的评价
        </AppText>
      )}
    </CardPanel>
  );
}

/** The rating stands in the store, so that every card of the session shows it; 0 is none. */
function useRating(sessionId: number | undefined) {
  const rating = useCsStore(({ ratings }) => ratings[sessionId ?? 0] ?? 0);
  const earlier = useQuery({
    queryKey: ['customerService', 'rating', sessionId],
    queryFn: () => (sessionId === undefined ? false : lookUpRating(sessionId)),
    enabled: rating === 0,
    retry: false,
  });
  const sending = useAction(rateSession, {
    failureTitle: '评价失败',
    failure: '网络异常，请稍后重试',
  });
  return {
    rating,
    isOpen: rating === 0 && !earlier.isLoading && !sending.isBusy,
    rate: (stars: number) =>
      sessionId === undefined
        ? showAlert('提示', '缺少会话信息，暂时无法评价')
        : sending.run(sessionId, stars),
  };
}

const STAR_GOLD = '#F1BE39';

const createStyles = ({ colors }: AppTheme) =>
  StyleSheet.create({
    stars: { flexDirection: 'row', justifyContent: 'center' },
    starButton: { minWidth: 44, minHeight: 44, alignItems: 'center', justifyContent: 'center' },
    star: { fontSize: 28, color: colors.border.strong },
    givenStar: { color: STAR_GOLD },
    thanks: { textAlign: 'center' },
  });
