import { ScrollView, View } from 'react-native';
import { besideField, SectionHeader, useAppTheme } from '../ui';
import { type Hit, keyOfHit } from './findHits';
import { NameRow } from './HitRow';

/** The contacts and groups that match, after every keystroke. */
export function SuggestionPanel(props: { suggestions: readonly Hit[]; keyword: string }) {
  const { spacing } = useAppTheme();
  return (
    <ScrollView {...besideField}>
      {props.suggestions.map(hit =>
        hit.kind === 'heading' ? (
          <View key={keyOfHit(hit)} style={{ paddingHorizontal: spacing.space4 }}>
            <SectionHeader title={hit.label} />
          </View>
        ) : (
          'name' in hit && <NameRow key={keyOfHit(hit)} hit={hit} keyword={props.keyword} isBrief />
        ),
      )}
    </ScrollView>
  );
}
