import { useState } from 'react';
import { Pressable, ScrollView, useWindowDimensions } from 'react-native';
import type { CirclePerson } from '../../../im/circle/records';
import { AppText, Avatar, BottomSheet, ListRow } from '../../../ui';
import { spacing } from '../../../ui/theme/theme';

const NAMED = 2;

interface Props {
  people: readonly CirclePerson[];
  onPress(userId: string): void;
}

/** A line with the first names, which opens all of them. */
export function Likers({ people, onPress }: Props) {
  /** Undefined until it is first opened: most posts never need their sheet. */
  const [isOpen, setIsOpen] = useState<boolean>();
  const { height } = useWindowDimensions();
  if (people.length === 0) return null;
  const names = people.slice(0, NAMED).map(({ name }) => name);
  return (
    <>
      <Pressable
        accessibilityRole="button"
        style={{ paddingVertical: spacing.space1 }}
        onPress={() => setIsOpen(true)}
      >
        <AppText variant="subhead" tone="secondary">
          赞过：{names.join('、')}
          {people.length > NAMED && ` 等${people.length}人`}
        </AppText>
      </Pressable>
      {isOpen !== undefined && (
        <BottomSheet visible={isOpen} title="赞过的人" onClose={() => setIsOpen(false)}>
          <ScrollView style={{ maxHeight: height / 2 }}>
            {people.map(({ userId, name, avatar }) => (
              <ListRow
                key={userId}
                title={name}
                leading={<Avatar source={{ uri: avatar }} name={name} size={36} />}
                onPress={() => {
                  setIsOpen(false);
                  onPress(userId);
                }}
              />
            ))}
          </ScrollView>
        </BottomSheet>
      )}
    </>
  );
}
