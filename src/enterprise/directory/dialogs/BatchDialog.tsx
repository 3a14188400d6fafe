import { type ReactNode, useMemo, useState } from 'react';
import { FlatList, View } from 'react-native';
import type { EnterpriseMember } from '../../../im/organizations/records';
import { PersonRow } from '../../../people/PersonRow';
import { showAlert } from '../../../platform/dialogs/alert';
import { Checkbox, confirm, TextButton, useAction, useAppTheme, useNewest } from '../../../ui';
import { DialogFrame, type DialogProps } from '../../parts/DialogFrame';
import { Hint } from '../../parts/Hint';
import { editMembers } from '../changes';

export interface BatchProps extends DialogProps {
  organizationId: string;
  members: readonly EnterpriseMember[];
}

export interface BatchWords {
  title: string;
  nobodyChosen: string;
  instruction: string;
  action: string;
  nothingToChange: string;
  question(count: number): [title: string, message: string];
  /** For the report of a run in which some failed. */
  verb: string;
  failure: string;
}

interface Props extends BatchProps {
  words: BatchWords;
  /** What the second step has gathered so far. */
  change: Parameters<typeof editMembers>[2];
  /** The second step. */
  children(submit: () => void): ReactNode;
}

/** First who, then what; going back and forth loses neither. */
export function BatchDialog({
  organizationId,
  members,
  words,
  change,
  children,
  ...dialog
}: Props) {
  const [selection, setSelection] = useState<ReadonlySet<string>>(new Set());
  const [isChoosing, setIsChoosing] = useState(true);
  const chosen = members.filter(({ id }) => selection.has(id));
  const { verb } = words;

  const edit = useAction(
    async () => {
      const { succeeded, failed } = await editMembers(organizationId, chosen, change);
      // Also when the dialog was closed meanwhile.
      if (failed > 0) showAlert(`${verb}完成`, `成功${verb} ${succeeded} 人，${failed} 人失败`);
    },
    { failureTitle: `${verb}失败`, failure: words.failure, onDone: dialog.onClose },
  );

  const next = () => (chosen.length ? setIsChoosing(false) : showAlert('提示', words.nobodyChosen));
  const submit = async () => {
    if (!Object.values(change).some(Boolean)) return showAlert('提示', words.nothingToChange);
    if (await confirm(...words.question(chosen.length))) await edit.run();
  };

  return (
    <DialogFrame
      {...dialog}
      title={words.title}
      action={
        isChoosing
          ? { title: '下一步', dimmed: chosen.length === 0, onPress: next }
          : { title: words.action, loading: edit.isBusy, onPress: submit }
      }
    >
      {isChoosing ? (
        <>
          <MemberChecklist members={members} selection={selection} onChange={setSelection} />
          {chosen.length > 0 && <Hint text={`已选择 ${chosen.length} 人`} />}
        </>
      ) : (
        <>
          <Hint text={`已选择 ${chosen.length} 人，${words.instruction}`} />
          {children(submit)}
          <TextButton title="返回选择成员" onPress={() => setIsChoosing(true)} />
        </>
      )}
    </DialogFrame>
  );
}

interface ChecklistProps {
  members: readonly EnterpriseMember[];
  selection: ReadonlySet<string>;
  onChange(selection: ReadonlySet<string>): void;
}

function MemberChecklist({ members, selection, onChange }: ChecklistProps) {
  const { spacing } = useAppTheme();
  const people = useMemo(
    () =>
      members.map(({ id, name, userNickname, userAvatar }) => ({
        id,
        name: name || userNickname,
        avatar: userAvatar,
      })),
    [members],
  );
  const toggle = useNewest(({ id }: (typeof people)[number]) => {
    const toggled = new Set(selection);
    if (!toggled.delete(id)) toggled.add(id);
    onChange(toggled);
  });
  return (
    <>
      <View style={{ paddingHorizontal: spacing.space4 }}>
        <Checkbox
          label={`全选（${members.length} 人）`}
          checked={members.length > 0 && members.every(({ id }) => selection.has(id))}
          onChange={all => onChange(new Set(all ? members.map(({ id }) => id) : []))}
        />
      </View>
      <FlatList
        data={people}
        keyExtractor={({ id }) => id}
        initialNumToRender={20}
        renderItem={({ item }) => (
          <PersonRow person={item} checked={selection.has(item.id)} onPress={toggle} />
        )}
      />
    </>
  );
}
