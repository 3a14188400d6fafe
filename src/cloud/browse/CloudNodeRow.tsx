import { StyleSheet, View } from 'react-native';
import { type AppTheme, IconButton, ListRow, useAppTheme, useThemedStyles } from '../../ui';
import type { CloudNode } from '../records';
import { CloudNodeIcon } from './CloudNodeIcon';

interface Props {
  node: CloudNode;
  onPress?(node: CloudNode): void;
  /** Gives the row its button for more. */
  onMore?(node: CloudNode): void;
}

export function CloudNodeRow({ node, onPress, onMore }: Props) {
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  return (
    <View role="listitem">
      <ListRow
        title={node.name}
        subtitle={typeLineOf(node)}
        leading={<CloudNodeIcon type={node.nodeType} name={node.name} mimeType={node.mimeType} />}
        trailing={onMore && <View style={styles.roomForMore} />}
        showChevron={!onMore}
        onPress={onPress && (() => onPress(node))}
      />
      {onMore && (
        <View style={styles.more}>
          <IconButton
            icon="dots-horizontal"
            size={22}
            color={colors.icon.secondary}
            accessibilityLabel="更多操作"
            onPress={() => onMore(node)}
          />
        </View>
      )}
    </View>
  );
}

export function typeLineOf({ nodeType, mimeType }: CloudNode): string {
  return { FOLDER: '文件夹', DOCUMENT: '云文档', FILE: mimeType ?? '文件' }[nodeType];
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    // A button can't stand inside of the row's own, so it lies over its end.
    roomForMore: { width: spacing.space8 },
    more: {
      position: 'absolute',
      top: 0,
      right: spacing.space2,
      bottom: 0,
      justifyContent: 'center',
    },
  });
