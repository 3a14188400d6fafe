import { memo } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import {
  AppText,
  type AppTheme,
  IconButton,
  QueryList,
  SearchEmpty,
  SectionHeader,
  useThemedStyles,
} from '../ui';
import type { SearchCategory } from './categories';
import { type Hit, keyOfHit, type SearchRequest } from './findHits';
import { MessageRow, NameRow } from './HitRow';
import { openFirstLink } from './openLink';
import { useSearch } from './useSearch';

interface Props extends SearchRequest {
  /** It goes on searching behind the suggestions. */
  isHidden: boolean;
  onCategorySelect(category: SearchCategory): void;
}

/** Not drawn again by a keystroke: the keyword comes after the pause. */
export const SearchResults = memo(function SearchResults(props: Props) {
  const { isHidden, onCategorySelect, ...request } = props;
  const { keyword, category, filters, scope } = request;
  const styles = useThemedStyles(createStyles);
  const query = useSearch(request);
  if (isHidden) return null;

  function draw(hit: Hit) {
    switch (hit.kind) {
      case 'heading':
        return (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={`查看全部${hit.label}`}
            onPress={() => onCategorySelect(hit.id)}
            style={styles.heading}
          >
            <SectionHeader
              title={hit.label}
              action={
                <AppText variant="subhead" style={styles.action}>
                  查看全部
                </AppText>
              }
            />
          </Pressable>
        );
      case 'message':
      case 'file': {
        const row = <MessageRow hit={hit} keyword={keyword} namesConversation={!scope} />;
        if (category !== 'link') return row;
        return (
          <View style={styles.withButton}>
            <View style={styles.fill}>{row}</View>
            <IconButton
              icon="open-in-new"
              accessibilityLabel="打开链接"
              onPress={() => openFirstLink(hit)}
            />
          </View>
        );
      }
      default:
        return <NameRow hit={hit} keyword={keyword} />;
    }
  }

  const nothing = keyword ? `未找到"${shortened(keyword)}"相关结果` : '暂无相关内容';
  return (
    <QueryList
      // Another search begins at its top.
      key={JSON.stringify([keyword, filters])}
      query={query}
      keyOf={keyOfHit}
      renderItem={draw}
      empty={<SearchEmpty title={nothing} description="" />}
    />
  );
});

/** A pasted page would fill the screen. */
const shortened = (keyword: string) => keyword.replace(/^(.{40}).+$/su, '$1…');

const createStyles = ({ colors, spacing }: AppTheme) =>
  StyleSheet.create({
    heading: { paddingHorizontal: spacing.space4, paddingTop: spacing.space2, outlineOffset: -2 },
    action: { color: colors.action.accent },
    withButton: { flexDirection: 'row', alignItems: 'center', paddingRight: spacing.space2 },
    fill: { flex: 1 },
  });
