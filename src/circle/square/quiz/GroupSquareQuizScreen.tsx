import { StackActions, useNavigation } from '@react-navigation/native';
import { StyleSheet, View } from 'react-native';
import type { ScreenProps } from '../../../core/navigation/routes';
import { findGroup } from '../../../im/groups/groupStore';
import {
  ActionBar,
  AppText,
  type AppTheme,
  Button,
  Empty,
  FormColumn,
  Input,
  PageSpinner,
  Screen,
  useThemedStyles,
} from '../../../ui';
import { roomOf } from '../joining';
import type { SquareQuizQuestion } from '../records';
import { useQuiz } from './useQuiz';

const WRONG = '与这个群无缘';

export const GroupSquareQuizScreen = ({ groupId }: ScreenProps<'GroupSquareQuiz'>) => (
  <Screen safeArea={false}>
    <Quiz key={groupId} targetId={groupId} />
  </Screen>
);

function Quiz({ targetId }: { targetId: string | undefined }) {
  const navigation = useNavigation();
  const styles = useThemedStyles(createStyles);
  const quiz = useQuiz(targetId, ({ groupId, maskedName }) => {
    const name = findGroup(groupId)?.groupName ?? maskedName;
    // The way back doesn't lead to a question that has been answered.
    navigation.dispatch(StackActions.replace('ChatRoom', roomOf(groupId, name)));
  });
  const { question, activity, finalMessage } = quiz;
  const isAnswering = activity === 'answering';
  const goBack = () => navigation.goBack();

  if (targetId && activity === 'wrong') {
    return <Empty title={WRONG} buttonText="返回群详情" onButtonPress={goBack} />;
  }
  if (finalMessage) {
    const toSquare = () => navigation.dispatch(StackActions.popTo('GroupSquare'));
    return <Empty title={finalMessage} buttonText="去奇迹匹配" onButtonPress={toSquare} />;
  }
  if (!question) return <PageSpinner text="加载中..." />;

  return (
    <>
      <FormColumn>
        <AppText variant="footnote" tone="tertiary" style={styles.remaining}>
          剩余 {question.remaining} 次
        </AppText>
        <QuestionCard question={question} />
        <Input
          autoFocus
          blurOnSubmit={false}
          accessibilityLabel="答案"
          placeholder="输入你的答案"
          editable={isAnswering}
          containerStyle={styles.field}
          error={activity === 'wrong' ? WRONG : quiz.feedback}
          value={quiz.answer}
          onChangeText={quiz.setAnswer}
          onSubmitEditing={quiz.submit}
        />
        <Button
          size="large"
          title="提交"
          loading={activity === 'busy'}
          disabled={activity === 'wrong' || !quiz.answer.trim()}
          onPress={quiz.submit}
        />
      </FormColumn>
      <ActionBar>
        {targetId ? (
          <Button type="secondary" size="large" title="返回群详情" onPress={goBack} />
        ) : (
          <Button
            type="secondary"
            size="large"
            title={question.remaining > 0 ? '换一个' : '明日再来'}
            disabled={!isAnswering || question.remaining === 0}
            onPress={quiz.skip}
          />
        )}
      </ActionBar>
    </>
  );
}

function QuestionCard({ question }: { question: SquareQuizQuestion }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.card}>
      <AppText variant="display" style={[styles.centred, styles.name]}>
        {question.maskedName}
      </AppText>
      <AppText style={styles.centred}>{question.questionContent}</AppText>
      {question.totalQuestions > 1 && (
        <AppText variant="footnote" tone="tertiary" style={styles.centred}>
          第 {question.currentIndex + 1} / {question.totalQuestions} 题
        </AppText>
      )}
    </View>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    field: { marginBottom: 0 },
    remaining: { textAlign: 'right' },
    card: {
      gap: spacing.space4,
      paddingHorizontal: spacing.space4,
      paddingVertical: spacing.space8,
      borderRadius: radii.lg,
      backgroundColor: colors.background.accentSoft,
    },
    centred: { textAlign: 'center' },
    name: { letterSpacing: 4 },
  });
