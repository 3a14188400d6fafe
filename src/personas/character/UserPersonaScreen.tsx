import { useState } from 'react';
import { CloudApiError } from '../../auth/http/http';
import { HttpError } from '../../auth/http/restClient';
import { PageSpinner, QueryFallback, Screen } from '../../ui';
import { buildEmptyForm, type Character, entityToForm } from '../persona';
import { useSaveUserProfile, useUserProfile } from '../queries';
import { CharacterForm } from './CharacterForm';

export function UserPersonaScreen() {
  const profile = useUserProfile();
  const saving = useSaveUserProfile();
  // Once the form stands it stays, whatever becomes of the query.
  const [initial, setInitial] = useState<Character>();
  if (!initial && profile.data) setInitial(entityToForm(profile.data));
  else if (!initial && saysThereIsNone(profile.error)) setInitial(buildEmptyForm());

  return (
    <Screen safeArea={false}>
      {initial ? (
        <CharacterForm
          variant="user"
          initial={initial}
          intro="填写你的个人基本信息，让虚拟人格更好地了解你，提供更个性化的互动体验。"
          save={saving.mutateAsync}
          saving={{
            label: '保存个人信息',
            busyLabel: '保存中...',
            success: '个人信息已保存',
            failure: '保存失败，请重试',
          }}
        />
      ) : (
        <QueryFallback
          query={profile}
          loading={<PageSpinner text="加载个人信息..." />}
          failure={{ otherwise: '请稍后重试' }}
        />
      )}
    </Screen>
  );
}

/** After any other failure there may be a profile, which an empty form would be saved over. */
const saysThereIsNone = (error: unknown) =>
  error instanceof CloudApiError || (error instanceof HttpError && error.status < 500);
