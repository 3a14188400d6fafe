import { memo, useState } from 'react';
import { FlatList, StyleSheet, useWindowDimensions } from 'react-native';
import { Answers, BottomSheet, Empty, useNewest } from '../ui';
import { spacing } from '../ui/theme/theme';
import { PersonRow } from './PersonRow';
import type { Person } from './person';

interface Props {
  visible: boolean;
  mode: 'single' | 'multiple';
  /** Each opening starts from them. */
  selected: readonly Person[];
  sourceCandidates: readonly Person[];
  title?: string;
  /** The sheet does not close by itself. */
  onConfirm(people: readonly Person[]): void;
  onClose(): void;
}

const TITLES = { single: '选择负责人', multiple: '选择关注人' };

/** Picks the people of a task or a schedule without leaving its form. */
export function TaskUserPickerModal({ visible, title, ...choice }: Props) {
  return (
    <BottomSheet visible={visible} title={title ?? TITLES[choice.mode]} onClose={choice.onClose}>
      <Choice {...choice} />
    </BottomSheet>
  );
}

function Choice(props: Omit<Props, 'visible' | 'title'>) {
  const { mode, selected, sourceCandidates, onConfirm, onClose } = props;
  const { height } = useWindowDimensions();
  const [picked, setPicked] = useState(selected);
  // Whoever takes part without being a candidate has a row too, and stays unless it is unticked.
  const [strangers] = useState(() => selected.filter(person => !isAmong(sourceCandidates, person)));

  const press = useNewest((person: Person) => {
    if (mode === 'single') setPicked([person]);
    else if (isAmong(picked, person)) setPicked(picked.filter(it => it.userId !== person.userId));
    else setPicked([...picked, person]);
  });

  return (
    <>
      <FlatList
        data={[...strangers, ...sourceCandidates]}
        extraData={picked}
        keyExtractor={({ userId }) => userId}
        style={{ maxHeight: height * 0.55 }}
        ListEmptyComponent={<Empty title="暂无可选成员" />}
        renderItem={({ item }) => (
          <Candidate person={item} isPicked={isAmong(picked, item)} onPress={press} />
        )}
      />
      <Answers style={styles.answers} onConfirm={() => onConfirm(picked)} onCancel={onClose} />
    </>
  );
}

interface CandidateProps {
  person: Person;
  isPicked: boolean;
  onPress(person: Person): void;
}

const Candidate = memo(function Candidate({ person, isPicked, onPress }: CandidateProps) {
  return (
    <PersonRow
      person={{ name: person.name, avatar: person.avatar }}
      checked={isPicked}
      trailing={isPicked ? '已选' : '选择'}
      onPress={() => onPress(person)}
    />
  );
});

const isAmong = (people: readonly Person[], { userId }: Person) =>
  people.some(person => person.userId === userId);

const styles = StyleSheet.create({ answers: { padding: spacing.space4 } });
