import { StyleSheet } from 'react-native';
import type { PersonalCardExtra } from '../../../core/messages/cards';
import { AppText } from '../../../ui';
import { CardFoot, CardPanel, CardPerson } from './CardPanel';

/** Recommends a person. */
export function PersonalCardMessage({ card }: { card: PersonalCardExtra }) {
  const name = card.nickname || card.username || '个人名片';
  return (
    <CardPanel style={styles.card}>
      <CardPerson avatar={card.avatar} name={name} title={name}>
        {card.account !== '' && (
          <AppText variant="footnote" tone="tertiary" numberOfLines={1}>
            澄语号：{card.account}
          </AppText>
        )}
      </CardPerson>
      <CardFoot>
        <AppText variant="caption" tone="tertiary">
          个人名片
        </AppText>
      </CardFoot>
    </CardPanel>
  );
}

const styles = StyleSheet.create({ card: { width: 240, maxWidth: '100%' } });
