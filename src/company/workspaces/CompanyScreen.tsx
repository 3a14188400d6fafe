/** The user's companies: switching between them and the personal space, and founding another. */
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { useAuthStore } from '../../auth/authStore';
import {
  BackButton,
  PageSpinner,
  Screen,
  ScreenHeader,
  showToast,
  useDismiss,
  useIsOpen,
} from '../../ui';
import { CompanyCreated } from './CompanyCreated';
import { CompanyForm } from './CompanyForm';
import { WorkspaceList } from './WorkspaceList';
import { useWorkspaces } from './workspaces';

export function CompanyScreen() {
  const navigation = useNavigation();
  const isOpen = useIsOpen();
  const isPersonal = useAuthStore(state => state.workspace.mode === 'PERSONAL');
  const { workspaces, state, reload } = useWorkspaces();
  /** Undefined until the user has gone anywhere. */
  const [chosen, setChosen] = useState<'list' | 'form' | 'success'>();
  const [createdName, setCreatedName] = useState('');

  const hasCompanies = workspaces.length > 0;
  const first = hasCompanies || isPersonal ? 'list' : 'form';
  const phase = state === 'loading' ? 'loading' : (chosen ?? first);
  const leadsToList = phase === 'success' || (phase === 'form' && hasCompanies);
  const goBack = () => (leadsToList ? setChosen('list') : navigation.goBack());
  useDismiss(leadsToList, goBack);

  return (
    <Screen safeArea={false} grouped={phase === 'list' || phase === 'loading'}>
      <ScreenHeader
        title={phase === 'success' ? '企业开通成功' : hasCompanies ? '企业服务' : '开通企业服务'}
        left={<BackButton onPress={goBack} />}
      />
      {phase === 'loading' && <PageSpinner size="large" text="正在加载企业信息" />}
      {phase === 'list' && (
        <WorkspaceList
          workspaces={workspaces}
          onRetry={state === 'failed' ? reload : undefined}
          onCreate={() => setChosen('form')}
        />
      )}
      {phase === 'form' && (
        <CompanyForm
          onCancel={hasCompanies ? goBack : undefined}
          onCreated={name => {
            // The founder may work in it by now, wherever they have gone.
            if (!isOpen()) showToast('企业开通成功');
            setCreatedName(name);
            setChosen('success');
            void reload();
          }}
        />
      )}
      {phase === 'success' && <CompanyCreated name={createdName} onDone={goBack} />}
    </Screen>
  );
}
