import type { ScreenProps } from '../../core/navigation/routes';
import { Choices, RowSection } from '../../ui';
import { PolicyForm } from './PolicyForm';
import { retentionPolicy } from './policies';

const DAYS = [
  { label: '1个月', value: 30 },
  { label: '3个月', value: 90 },
  { label: '6个月', value: 180 },
  { label: '1年', value: 365 },
  { label: '永久', value: 0 },
];

export function EnterpriseChatRetentionScreen(props: ScreenProps<'EnterpriseChatRetention'>) {
  return (
    <PolicyForm kind={retentionPolicy} organizationId={props.organizationId}>
      {(policy, change) => (
        <RowSection title="聊天记录保存时长">
          <Choices
            isInset
            choices={DAYS}
            value={policy.retentionDays}
            onChange={retentionDays => change({ retentionDays })}
          />
        </RowSection>
      )}
    </PolicyForm>
  );
}
