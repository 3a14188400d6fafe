import { queryClient } from '../../core/query/queryClient';
import { PageSpinner, QueryView, Screen } from '../../ui';
import { entityToForm } from '../persona';
import { userProfileQuery, useSaveUserProfile, useUserProfile } from '../queries';
import { CharacterForm } from './CharacterForm';

export function UserPersonaScreen() {
  const saving = useSaveUserProfile();
  return (
    <Screen safeArea={false}>
      <QueryView
        query={useUserProfile()}
        loading={<PageSpinner text="加载个人信息..." />}
        failure={{ otherwise: '请稍后重试' }}
      >
        {profile => (
          <CharacterForm
            variant="user"
            stored={entityToForm(profile)}
            refetch={async () => entityToForm(await queryClient.fetchQuery(userProfileQuery))}
            intro="填写你的个人基本信息，让虚拟人格更好地了解你，提供更个性化的互动体验。"
            save={saving.mutateAsync}
            saving={{
              label: '保存个人信息',
              busyLabel: '保存中...',
              success: '个人信息已保存',
              failure: '保存失败，请重试',
            }}
          />
        )}
      </QueryView>
    </Screen>
  );
}
