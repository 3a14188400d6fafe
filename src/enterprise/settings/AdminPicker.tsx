import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import type { EnterpriseMember, OrganizationAdminList } from '../../im/organizations/records';
import { Avatar, Empty, QueryList, useAction } from '../../ui';
import { DialogFrame, DialogSearch } from '../parts/DialogFrame';
import { loadFailure } from '../parts/Loaded';
import { PickRow } from '../parts/PickRow';
import { currentMembersQuery } from '../queries';
import { adminCandidates, adminName, setAdmin } from './admins';

interface Props {
  organizationId: string;
  list: OrganizationAdminList;
  onClose(): void;
}

export function AdminPicker({ organizationId, list, onClose }: Props) {
  const members = useQuery(
    currentMembersQuery(organizationId, '[AdminPicker] load members failed'),
  );
  const [search, setSearch] = useState('');
  const [selected, setSelected] = useState<EnterpriseMember>();
  const appoint = useAction((member: EnterpriseMember) => setAdmin(organizationId, member, 1), {
    failure: '设置失败',
    onDone: onClose,
  });

  return (
    <DialogFrame
      visible
      title="选择成员"
      action={{
        title: '确定',
        disabled: !selected,
        loading: appoint.isBusy,
        onPress: () => selected && appoint.run(selected),
      }}
      onClose={onClose}
    >
      <DialogSearch placeholder="搜索成员" value={search} onChangeText={setSearch} />
      <QueryList
        query={members}
        failure={loadFailure('加载成员列表失败')}
        keyOf={member => member.id}
        search={search}
        arrange={all => adminCandidates(all, list, search)}
        empty={<Empty title="暂无可选成员" />}
        renderItem={member => (
          <PickRow
            title={adminName(member)}
            subtitle={member.resigned ? '已离职' : undefined}
            leading={<Avatar name={adminName(member)} size={40} />}
            selected={member.id === selected?.id}
            onPress={() => setSelected(member)}
          />
        )}
      />
    </DialogFrame>
  );
}
