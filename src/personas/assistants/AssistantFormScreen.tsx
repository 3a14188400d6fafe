import { useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { ScreenProps } from '../../core/navigation/routes';
import { showAlert } from '../../platform/dialogs/alert';
import {
  AppText,
  type AppTheme,
  ChipRow,
  Input,
  Labelled,
  LoadingSpinner,
  QueryView,
  RadioCard,
  Screen,
  SwitchRow,
  Textarea,
  useAction,
  useThemedStyles,
} from '../../ui';
import { AvatarTile, useAvatarUpload } from '../AvatarTile';
import { type AgentDevice, agentRemoteApi } from '../agentRemoteApi';
import { FormPage } from '../FormPage';
import {
  type AssistantSettings,
  assistantToForm,
  assistantToInput,
  EMPTY_PERSONA,
  type Persona,
  type PersonaInput,
} from '../persona';
import { personaApi } from '../personaApi';
import { UNCACHED, useCreatePersona, usePersona, useUpdatePersona } from '../queries';

const PERMISSION_PRESETS = [
  { id: 'standard', label: '标准', description: '工作区可写，越界/危险操作需审批' },
  { id: 'trusted', label: '信任工作区', description: '工作区内自动执行，越界审批' },
  { id: 'readonly', label: '只读', description: '只读查看，不修改文件' },
];

export function AssistantFormScreen({ personaId }: ScreenProps<'AssistantForm'>) {
  return (
    <Screen safeArea={false}>
      {personaId ? <KnownAssistant personaId={personaId} /> : <NewAssistant />}
    </Screen>
  );
}

const NewAssistant = () => <AssistantForm save={useCreatePersona().mutateAsync} />;

function KnownAssistant({ personaId }: { personaId: string }) {
  const update = useUpdatePersona();
  return (
    <QueryView
      query={usePersona(personaId)}
      failure={{ otherwise: '助手信息加载失败，请返回重试' }}
    >
      {stored => (
        <AssistantForm
          stored={stored}
          refetch={() => personaApi.getPersonaById(personaId)}
          save={dto => update.mutateAsync({ id: personaId, dto })}
        />
      )}
    </QueryView>
  );
}

interface AssistantFormProps {
  stored?: Persona;
  /** What the person has left alone is saved as it is by then: another phone may have changed it. */
  refetch?(): Promise<Persona>;
  save(input: PersonaInput): Promise<void>;
}

function AssistantForm({ stored, refetch, save }: AssistantFormProps) {
  const navigation = useNavigation();
  const styles = useThemedStyles(createStyles);
  const devices = useDevices();
  const [edits, setEdits] = useState<Partial<AssistantSettings>>({});
  const change = (changes: typeof edits) => setEdits(held => ({ ...held, ...changes }));
  // Only a new assistant is given a computer: opening and saving must not move one that has none.
  const agentDeviceId = devices?.find(device => device.kestoReady)?.deviceId ?? '';
  const edited = (persona: Persona) => ({ ...assistantToForm(persona), ...edits });
  const form = edited(stored ?? { ...EMPTY_PERSONA, agentDeviceId });

  const upload = useAvatarUpload(avatar => change({ avatar }), {
    failureTitle: '上传失败',
    failure: '头像上传失败，请稍后重试',
  });
  const store = async () => save(assistantToInput(refetch ? edited(await refetch()) : form));
  const { run, isBusy } = useAction(store, {
    failureTitle: stored ? '保存失败' : '创建失败',
    failure: '请稍后重试',
    onDone: () => navigation.goBack(),
  });
  const submit = () => (form.name.trim() ? run() : showAlert('提示', '请填写助手名称'));
  const label = stored ? '保存修改' : '创建 AI 助手';

  return (
    <FormPage
      submitLabel={isBusy ? '保存中…' : label}
      isBusy={isBusy || upload.isBusy}
      onSubmit={submit}
    >
      <AvatarTile
        uri={form.avatar}
        placeholder={
          <AppText variant="title2" tone="tertiary">
            AI
          </AppText>
        }
        diameter={78}
        {...upload}
      />
      <Input
        label="名称"
        placeholder="例如：工作助理"
        maxLength={40}
        value={form.name}
        onChangeText={name => change({ name })}
      />
      <Textarea
        label="简介"
        placeholder="一句话说明它擅长什么"
        maxLength={200}
        value={form.description}
        onChangeText={description => change({ description })}
      />
      <Textarea
        label="行为说明（可选）"
        placeholder="例如：先给结论；不确定时先问我；输出尽量可验证"
        maxLength={2000}
        value={form.instructions}
        onChangeText={instructions => change({ instructions })}
      />
      <Labelled label="优先电脑">
        <DeviceChips
          devices={devices}
          value={form.agentDeviceId}
          onChange={chosen => change({ agentDeviceId: chosen })}
        />
      </Labelled>
      <Labelled label="权限">
        <View role="radiogroup" aria-label="权限" style={styles.presets}>
          {PERMISSION_PRESETS.map(({ id, ...words }) => (
            <RadioCard
              key={id}
              {...words}
              checked={id === form.permissionPreset}
              onPress={() => change({ permissionPreset: id })}
            />
          ))}
        </View>
      </Labelled>
      <View style={styles.fullWidth}>
        <SwitchRow
          label="记忆"
          description="允许助手记住偏好、项目与历史任务"
          value={form.memoryEnabled}
          onValueChange={memoryEnabled => change({ memoryEnabled })}
        />
      </View>
      <AppText variant="footnote" tone="tertiary">
        不需要选择任务类型。直接告诉它目标，它会自己规划、找工具、把活干完。
      </AppText>
    </FormPage>
  );
}

/** Undefined while they load. An assistant can be saved without any, so a failure means none. */
const useDevices = () =>
  useQuery({
    queryKey: ['assistantFormDevices'],
    queryFn: () => agentRemoteApi.listDevices().catch((): AgentDevice[] => []),
    ...UNCACHED,
  }).data;

interface DeviceChipsProps {
  devices: readonly AgentDevice[] | undefined;
  value: string;
  onChange(deviceId: string): void;
}

function DeviceChips({ devices, ...choice }: DeviceChipsProps) {
  const styles = useThemedStyles(createStyles);
  if (!devices) return <LoadingSpinner style={styles.chipsToCome} />;
  if (devices.length === 0) {
    return (
      <AppText variant="footnote" tone="tertiary">
        当前没有在线电脑；创建后可在有电脑在线时使用。
      </AppText>
    );
  }
  const options = devices.map(({ deviceId, name, kestoReady }) => ({
    value: deviceId,
    label: kestoReady ? name : `${name}（未就绪）`,
  }));
  return <ChipRow {...choice} options={[{ value: '', label: '自动选择' }, ...options]} />;
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    presets: { gap: spacing.space2 },
    fullWidth: { marginHorizontal: -spacing.space4, marginBottom: spacing.space4 },
    chipsToCome: { minHeight: 44, padding: 0 },
  });
