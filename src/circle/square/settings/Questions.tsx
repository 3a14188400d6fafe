import { StyleSheet, View } from 'react-native';
import { AppText, Button, IconButton, Input, Labelled } from '../../../ui';
import { spacing } from '../../../ui/theme/theme';
import { isComplete, LONGEST_SQUARE_TEXT } from '../records';
import { type FormQuestion, withKey } from './form';

const FIELDS = [
  ['content', '题目'],
  ['answer', '答案'],
] as const;

interface Props {
  questions: readonly FormQuestion[];
  editable: boolean;
  onChange(questions: FormQuestion[]): void;
}

export function Questions({ questions, editable, onChange }: Props) {
  const replace = (changed: FormQuestion) =>
    onChange(questions.map(question => (question.key === changed.key ? changed : question)));
  return (
    <Labelled label="入群题目">
      <View style={styles.column}>
        {!questions.some(isComplete) && (
          <AppText variant="footnote" tone="tertiary">
            请至少添加一道题目
          </AppText>
        )}
        {questions.map((question, at) => (
          <View key={question.key} style={styles.column}>
            <View style={styles.heading}>
              <AppText variant="bodyMedium">第{at + 1}题</AppText>
              <IconButton
                icon="trash-can-outline"
                accessibilityLabel={`删除第${at + 1}题`}
                disabled={!editable}
                onPress={() => onChange(questions.filter(other => other !== question))}
              />
            </View>
            {FIELDS.map(([field, name]) => (
              <Input
                key={field}
                accessibilityLabel={`第${at + 1}题${name}`}
                placeholder={name}
                maxLength={LONGEST_SQUARE_TEXT}
                editable={editable}
                containerStyle={styles.field}
                value={question[field]}
                onChangeText={text => replace({ ...question, [field]: text })}
              />
            ))}
          </View>
        ))}
        <Button
          type="secondary"
          title="添加题目"
          disabled={!editable}
          onPress={() => onChange([...questions, withKey({ content: '', answer: '' })])}
        />
      </View>
    </Labelled>
  );
}

const styles = StyleSheet.create({
  column: { gap: spacing.space2 },
  field: { marginBottom: 0 },
  heading: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
});
