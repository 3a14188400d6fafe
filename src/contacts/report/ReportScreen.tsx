import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { View } from 'react-native';
import type { ScreenProps } from '../../core/navigation/routes';
import { pickPhotos } from '../../media/pick/pick';
import { usePicking } from '../../media/pick/usePicking';
import { showAlert } from '../../platform/dialogs/alert';
import { Button, FormColumn, Radio, Screen, SectionHeader, Textarea, useAction } from '../../ui';
import { ReportEvidencePicker } from './ReportEvidencePicker';
import { type Evidence, MAX_EVIDENCE, REASONS, submitReport } from './submitReport';

export function ReportScreen({ userId, type, source }: ScreenProps<'Report'>) {
  const navigation = useNavigation();
  const [reasonType, setReasonType] = useState<number>();
  const [note, setNote] = useState('');
  const [evidence, setEvidence] = useState<readonly Evidence[]>([]);

  const picking = usePicking(pickPhotos, picked => setEvidence(before => [...before, ...picked]));
  const report = useAction(submitReport, {
    failureTitle: '提交失败',
    failure: '网络异常，请重试',
    onDone: () => showAlert('提示', '投诉已提交', [{ text: '确定', onPress: navigation.goBack }]),
  });
  const submit = () =>
    reasonType === undefined
      ? showAlert('提示', '请选择投诉原因')
      : report.run({ userId, type, source, reasonType, note, evidence });

  return (
    <Screen safeArea={false}>
      <FormColumn style={{ paddingTop: 0 }}>
        <View role="radiogroup" aria-label="投诉原因">
          <SectionHeader title="请选择投诉原因" />
          {REASONS.map((label, value) => (
            <Radio
              key={label}
              label={label}
              checked={value === reasonType}
              onPress={() => setReasonType(value)}
            />
          ))}
        </View>
        <View>
          <SectionHeader title="补充说明（选填）" />
          <Textarea
            accessibilityLabel="补充说明"
            placeholder="请补充说明具体情况"
            value={note}
            onChangeText={setNote}
            maxLength={500}
          />
        </View>
        <View>
          <SectionHeader title={`证据截图（选填，最多${MAX_EVIDENCE}张）`} />
          <ReportEvidencePicker
            pictures={evidence}
            onChange={setEvidence}
            onPick={() => picking.run({ limit: MAX_EVIDENCE - evidence.length })}
            isLocked={report.isBusy || picking.isBusy}
          />
        </View>
        <Button
          title="提交投诉"
          type="danger"
          size="large"
          loading={report.isBusy}
          disabled={picking.isBusy}
          onPress={submit}
        />
      </FormColumn>
    </Screen>
  );
}
