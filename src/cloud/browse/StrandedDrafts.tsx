/** Drafts on this device whose documents the recent list doesn't lead to: some may be deleted. */
import { useFocusEffect, useNavigation } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { ownUserId } from '../../auth/ownUser';
import { ListRow, useAppTheme } from '../../ui';
import { Icon } from '../../ui/icons/Icon';
import { type DraftedDocument, findCloudDrafts } from '../editor/drafts';
import type { CloudNode } from '../records';
import { useCloudTenant } from '../store';

export function StrandedDrafts({ recent }: { recent: readonly CloudNode[] }) {
  const navigation = useNavigation();
  const { colors } = useAppTheme();
  const tenantId = useCloudTenant();
  const [drafts, setDrafts] = useState<readonly DraftedDocument[]>([]);
  useFocusEffect(
    useCallback(() => void findCloudDrafts(tenantId, ownUserId()).then(setDrafts), [tenantId]),
  );
  return drafts
    .filter(({ nodeId }) => !recent.some(({ id }) => id === nodeId))
    .map(({ nodeId, title }) => (
      <ListRow
        key={nodeId}
        title={title}
        subtitle="未保存的草稿"
        leading={<Icon name="content-save-outline" size={30} color={colors.status.warning} />}
        onPress={() => navigation.navigate('CloudEditor', { nodeId })}
      />
    ));
}
