/** The elements of a card's body or of a container in it. */
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { openCardUrl } from '../../../../core/navigation/navigation';
import { Markdown } from '../../../../media/markdown/Markdown';
import { AppText, type AppTheme, Divider, useThemedStyles } from '../../../../ui';
import { CardButton, OptionList, TextField, Toggle } from './controls';
import { Chart, News, People, Pictures, Table, Tags, WholePicture } from './displays';
import { inPlace } from './inPlace';
import { layoutStyle } from './layoutStyle';
import type { Element, ElementOf } from './model';
import type { OnAction } from './useReports';

interface Props {
  elements: readonly Element[];
  /** Of the room that each element gets. */
  style: StyleProp<ViewStyle>;
  onAction?: OnAction;
}

/** What was typed or chosen stays while an element of the same kind stays in its place. */
export function CardElements({ elements, style, onAction }: Props) {
  return inPlace(elements, element => (
    <View style={style}>
      <CardElement element={element} onAction={onAction} />
    </View>
  ));
}

export function IconText({ text }: { text: string }) {
  const styles = useThemedStyles(createStyles);
  return <AppText style={styles.icon}>{text}</AppText>;
}

const links = { onLink: openCardUrl };

function CardElement({ element, onAction }: { element: Element; onAction?: OnAction }) {
  const styles = useThemedStyles(createStyles);
  switch (element.kind) {
    case 'text':
      return <AppText style={styles.text}>{element.text}</AppText>;
    case 'markdown':
      return <Markdown source={element.text} links={links} isPlain />;
    case 'note':
      return (
        <AppText tone="secondary" style={styles.note}>
          {element.text}
        </AppText>
      );
    case 'icon':
      return <IconText text={element.text} />;
    case 'divider':
      return <Divider />;
    case 'tags':
      return <Tags {...element} />;
    case 'picture':
      return <WholePicture {...element} />;
    case 'pictures':
      return <Pictures {...element} />;
    case 'news':
      return <News {...element} />;
    case 'people':
      return <People {...element} />;
    case 'table':
      return <Table {...element} />;
    case 'chart':
      return <Chart {...element} />;
    case 'button':
      return <CardButton control={element} onAction={onAction} />;
    case 'field':
      return <TextField control={element} onAction={onAction} />;
    case 'toggle':
      return <Toggle control={element} onAction={onAction} />;
    case 'options':
      return <OptionList control={element} onAction={onAction} />;
    case 'container':
      return <Container container={element} onAction={onAction} />;
  }
}

function Container(props: { container: ElementOf<'container'>; onAction?: OnAction }) {
  const styles = useThemedStyles(createStyles);
  const { container, onAction } = props;
  const { tag, title, elements, isRow } = container;
  const room = tag === 'action' ? styles.natural : isRow ? styles.share : styles.fullWidth;
  return (
    <View style={[styles[tag], layoutStyle(container)]}>
      {title !== '' && (
        <AppText variant="footnote" style={styles.title}>
          {title}
        </AppText>
      )}
      <CardElements elements={elements} style={room} onAction={onAction} />
    </View>
  );
}

const createStyles = ({ colors, radii }: AppTheme) => {
  const inset = { padding: 10, borderRadius: radii.md };
  const border = { borderWidth: 1, borderColor: colors.border.default };
  const ground = { backgroundColor: colors.background.subtle };
  return StyleSheet.create({
    text: { fontSize: 14, lineHeight: 21 },
    note: { fontSize: 12, lineHeight: 18 },
    icon: { color: colors.action.accent },
    title: { fontWeight: '600' },
    natural: { flexShrink: 1 },
    share: { flex: 1, minWidth: 0 },
    fullWidth: { width: '100%' },
    column_set: { gap: 8 },
    action: { flexWrap: 'wrap', gap: 8 },
    column: { gap: 10 },
    form: { gap: 10, ...inset, ...border, ...ground },
    interactive_container: { gap: 10, ...inset, ...border },
    collapsible_panel: { gap: 8, ...inset, ...ground },
    recycling_container: { gap: 8, ...inset, ...border },
  });
};
