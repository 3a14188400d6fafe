import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { refreshCompanies } from '../../auth/workspace/workspace';
import type { ScreenProps } from '../../core/navigation/routes';
import { LONGEST_NAME } from '../../core/textLimits';
import { enterpriseApi } from '../../im/organizations/enterpriseApi';
import type { Organization } from '../../im/organizations/records';
import { showAlert } from '../../platform/dialogs/alert';
import {
  Button,
  FormColumn,
  GroupedScreen,
  RowSection,
  showToast,
  TextDialog,
  useAction,
} from '../../ui';
import { ValueRow } from '../parts/Cards';
import { Loaded } from '../parts/Loaded';
import { invalidate, visitQuery } from '../queries';

export function EnterpriseInfoScreen({ organizationId }: ScreenProps<'EnterpriseInfo'>) {
  const query = useQuery(visitQuery('info', organizationId, enterpriseApi.getOrganizationDetail));
  return (
    <GroupedScreen safeArea={false}>
      <Loaded query={query}>{info => <InfoForm key={info.id} organization={info} />}</Loaded>
    </GroupedScreen>
  );
}

/** The dialog changes only what is shown; "保存" sends it. */
function InfoForm({ organization }: { organization: Organization }) {
  const [name, setName] = useState(organization.name);
  const [savedName, setSavedName] = useState(organization.name);
  const [isRenaming, setIsRenaming] = useState(false);
  const save = useAction(
    async (name: string) => {
      await enterpriseApi.editOrganization({ id: organization.id, name });
      // Other screens and the invitations name it too.
      void refreshCompanies();
      void invalidate('organization');
    },
    {
      failure: '保存失败',
      onDone(_, sent) {
        setSavedName(sent);
        showAlert('提示', '保存成功');
      },
    },
  );

  const rename = (text: string) => {
    if (!text) return showToast('请输入企业名称');
    setName(text);
    setIsRenaming(false);
  };

  return (
    <FormColumn>
      <RowSection>
        <ValueRow label="企业名称" value={name} onPress={() => setIsRenaming(true)} />
        <ValueRow label="创建人" value={organization.creatorName} />
        <ValueRow label="联系电话" value={organization.phone} />
      </RowSection>
      <Button
        title="保存"
        size="large"
        disabled={name === savedName}
        loading={save.isBusy}
        onPress={() => save.run(name)}
      />
      <TextDialog
        visible={isRenaming}
        title="修改企业名称"
        placeholder="企业名称"
        initialText={name}
        maxLength={LONGEST_NAME}
        submitLabel="确认"
        onClose={() => setIsRenaming(false)}
        onSubmit={rename}
      />
    </FormColumn>
  );
}
