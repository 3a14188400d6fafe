/** Describes somebody: a persona, or the user. */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { showAlert } from '../../platform/dialogs/alert';
import {
  AppText,
  type AppTheme,
  ChipRow,
  Labelled,
  SegmentedControl,
  useAction,
  useAppTheme,
  useThemedStyles,
} from '../../ui';
import { Icon } from '../../ui/icons/Icon';
import { AvatarTile, useAvatarUpload } from '../AvatarTile';
import { FormPage, optionsOf } from '../FormPage';
import {
  type Character,
  characterToInput,
  GENDERS,
  type PersonaInput,
  RELATIONSHIPS,
  type UserPortrait,
} from '../persona';
import { useSuccessAlert } from '../useSuccessAlert';
import { TAG_LISTS, type Variant, WORDS } from './choices';
import { BirthDateField, Heading, TextField } from './fields';
import { PortraitFields } from './PortraitFields';
import { TagInput } from './TagInput';

interface Props {
  variant: Variant;
  /** As the server has it. A later answer brings what was saved elsewhere, and leaves what was typed here. */
  stored: Character;
  /** For what may be changed elsewhere while it is open: what the person has left alone is saved as it is by then. */
  refetch?(): Promise<Character>;
  intro?: string;
  saving: { label: string; busyLabel: string; success: string; failure: string };
  save(input: PersonaInput): Promise<unknown>;
}

export function CharacterForm({ variant, stored, refetch, intro, saving, save }: Props) {
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const words = WORDS[variant];
  const [edits, setEdits] = useState<Partial<Character>>({});
  const [portraitEdits, setPortraitEdits] = useState<Partial<UserPortrait>>({});
  const edited = (character: Character): Character => ({
    ...character,
    ...edits,
    userProfile: { ...character.userProfile, ...portraitEdits },
  });
  const form = edited(stored);
  const change = (changes: Partial<Character>) => setEdits(held => ({ ...held, ...changes }));
  const text = (name: 'name' | 'description' | 'birthDate' | 'occupation' | 'lifestyle') => ({
    value: form[name],
    onChange: (value: string) => change({ [name]: value }),
  });
  const upload = useAvatarUpload(avatar => change({ avatar }), { failure: '头像上传失败，请重试' });
  const store = async () => save(characterToInput(refetch ? edited(await refetch()) : form));
  const { run, isBusy } = useAction(store, {
    failureTitle: '失败',
    failure: saving.failure,
    onDone: useSuccessAlert(saving.success),
  });

  return (
    <FormPage
      submitLabel={isBusy ? saving.busyLabel : saving.label}
      isBusy={isBusy || upload.isBusy}
      onSubmit={() => (form.name ? run() : showAlert('提示', words.noName))}
    >
      {!!intro && (
        <AppText variant="subhead" tone="secondary" style={styles.field}>
          {intro}
        </AppText>
      )}
      <AvatarTile
        uri={form.avatar}
        placeholder={<Icon name="account-outline" size={36} color={colors.icon.secondary} />}
        {...upload}
      />
      <Heading title="基础信息" />
      <TextField label={words.name} {...text('name')} />
      <TextField label={words.description} {...text('description')} />
      <View style={styles.field}>
        <SegmentedControl
          value={form.gender}
          options={optionsOf(GENDERS)}
          onChange={gender => change({ gender })}
        />
      </View>
      {variant === 'persona' ? (
        <BirthDateField {...text('birthDate')} />
      ) : (
        <TextField label="出生日期（如 2000-01-01）" {...text('birthDate')} />
      )}
      <TextField label="职业" {...text('occupation')} />
      {TAG_LISTS.map(({ field, title, presets }) => (
        <TagInput
          key={field}
          label={title[variant]}
          tags={form[field]}
          presetTags={presets}
          onChange={tags => change({ [field]: tags })}
        />
      ))}
      <TextField label={words.lifestyle} isTall {...text('lifestyle')} />
      {variant === 'persona' && (
        <Labelled label="与你的关系">
          <ChipRow
            value={form.relationship}
            options={optionsOf(RELATIONSHIPS)}
            onChange={relationship => change({ relationship })}
          />
        </Labelled>
      )}
      <PortraitFields
        variant={variant}
        portrait={form.userProfile}
        onChange={changes => setPortraitEdits(held => ({ ...held, ...changes }))}
      />
    </FormPage>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({ field: { marginBottom: spacing.space4 } });
