import { StyleSheet } from 'react-native';
import type { ScreenProps } from '../../core/navigation/routes';
import { type AppTheme, Input, ListRow, RowSection, SwitchRow, useThemedStyles } from '../../ui';
import { WithControl } from '../parts/Cards';
import { ChoiceRow } from './ChoiceRow';
import { PolicyForm } from './PolicyForm';
import { groupChatPolicy } from './policies';

const FOUNDERS = [
  { label: '所有人', value: 'ALL' },
  { label: '仅管理员', value: 'ADMIN' },
  { label: '仅企业主管理员', value: 'SUPER_ADMIN' },
];

/** So many digits fit into the integer of any server. */
const LONGEST_CAP = 9;

type Props = ScreenProps<'EnterpriseGroupChatSettings'>;

export function EnterpriseGroupChatSettingsScreen({ organizationId }: Props) {
  const styles = useThemedStyles(createStyles);
  return (
    <PolicyForm kind={groupChatPolicy} organizationId={organizationId}>
      {(policy, change, save) => (
        <RowSection>
          <ChoiceRow
            label="创建群聊权限"
            choices={FOUNDERS}
            value={policy.whoCanCreate}
            onChange={whoCanCreate => change({ whoCanCreate })}
          />
          <WithControl
            control={
              <Input
                accessibilityLabel="群成员人数上限"
                keyboardType="number-pad"
                maxLength={LONGEST_CAP}
                value={String(policy.maxMembers)}
                onChangeText={text => change({ maxMembers: Number.parseInt(text, 10) || 0 })}
                onEnter={save}
                containerStyle={styles.field}
                inputStyle={styles.number}
              />
            }
          >
            <ListRow title="群成员人数上限" />
          </WithControl>
          <SwitchRow
            label="允许添加外部联系人"
            description="开启后可将企业外部联系人加入群聊"
            accessibilityLabel="允许外部联系人开关"
            value={policy.allowExternal}
            onValueChange={allowExternal => change({ allowExternal })}
          />
          <SwitchRow
            label="群聊邀请确认"
            description="开启后需群主或管理员确认才能进群"
            accessibilityLabel="群聊邀请确认开关"
            value={policy.joinConfirmation}
            onValueChange={joinConfirmation => change({ joinConfirmation })}
          />
        </RowSection>
      )}
    </PolicyForm>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    field: {
      width: 96,
      marginTop: spacing.space2,
      marginRight: spacing.space2,
      marginBottom: spacing.space2,
    },
    number: { textAlign: 'center' },
  });
