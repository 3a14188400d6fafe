import type { ScreenProps } from '../../core/navigation/routes';
import { QueryView, Screen } from '../../ui';
import { characterToForm, EMPTY_PERSONA } from '../persona';
import { personaApi } from '../personaApi';
import { useCreatePersona, usePersona, useUpdatePersona } from '../queries';
import { CharacterForm } from './CharacterForm';

export function PersonaCustomFormScreen() {
  return (
    <Screen safeArea={false}>
      <CharacterForm
        variant="persona"
        stored={characterToForm(EMPTY_PERSONA)}
        save={useCreatePersona().mutateAsync}
        saving={{
          label: '创建虚拟人格',
          busyLabel: '创建中...',
          success: '虚拟人格创建成功',
          failure: '创建失败，请重试',
        }}
      />
    </Screen>
  );
}

export function PersonaEditScreen({ personaId }: ScreenProps<'PersonaEdit'>) {
  const update = useUpdatePersona();
  return (
    <Screen safeArea={false}>
      <QueryView query={usePersona(personaId)} failure={{ otherwise: '请稍后重试' }}>
        {persona => (
          <CharacterForm
            key={personaId}
            variant="persona"
            stored={characterToForm(persona)}
            // The server may still be reading the novel that the persona comes from.
            refetch={async () => characterToForm(await personaApi.getPersonaById(personaId))}
            save={dto => update.mutateAsync({ id: personaId, dto })}
            saving={{
              label: '保存修改',
              busyLabel: '保存中...',
              success: '修改已保存',
              failure: '保存失败',
            }}
          />
        )}
      </QueryView>
    </Screen>
  );
}
