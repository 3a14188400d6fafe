import type { ScreenProps } from '../../core/navigation/routes';
import { RowSection, SwitchRow } from '../../ui';
import { ChoiceRow } from './ChoiceRow';
import { PolicyForm } from './PolicyForm';
import { messagePolicy } from './policies';

const RECALL_LIMITS = [
  { label: '不允许撤回', value: -1 },
  ...[2, 5, 30].map(value => ({ label: `${value}分钟`, value })),
];
const FILE_SIZES = [20, 50, 100, 200, 500].map(value => ({ label: `${value}MB`, value }));

export function EnterpriseMessageSettingsScreen(props: ScreenProps<'EnterpriseMessageSettings'>) {
  return (
    <PolicyForm kind={messagePolicy} organizationId={props.organizationId}>
      {(policy, change) => (
        <RowSection>
          <ChoiceRow
            label="撤回时限"
            unit="分钟"
            choices={RECALL_LIMITS}
            value={policy.recallTimeoutMinutes}
            onChange={recallTimeoutMinutes => change({ recallTimeoutMinutes })}
          />
          <ChoiceRow
            label="单文件大小上限"
            unit="MB"
            choices={FILE_SIZES}
            value={policy.maxFileSizeMb}
            onChange={maxFileSizeMb => change({ maxFileSizeMb })}
          />
          <SwitchRow
            label="自动转发"
            accessibilityLabel="自动转发开关"
            value={policy.autoForwardEnabled}
            onValueChange={autoForwardEnabled => change({ autoForwardEnabled })}
          />
        </RowSection>
      )}
    </PolicyForm>
  );
}
