import type { UserPortrait } from '../persona';
import { HOBBIES, TRAITS, type Variant, WORDS } from './choices';
import { Heading, MbtiField, TextField } from './fields';
import { TagInput } from './TagInput';

interface Props {
  variant: Variant;
  portrait: UserPortrait;
  onChange(portrait: UserPortrait): void;
}

export function PortraitFields({ variant, portrait, onChange }: Props) {
  const words = WORDS[variant];
  const change = (changes: Partial<UserPortrait>) => onChange({ ...portrait, ...changes });
  const text = (name: Exclude<keyof UserPortrait, 'hobbies' | 'personality'>) => ({
    value: portrait[name],
    onChange: (value: string) => change({ [name]: value }),
  });
  return (
    <>
      <Heading title={words.portrait} hint={words.portraitHint} />
      <TextField label={words.portraitName} {...text('name')} />
      <TextField label="所在地" {...text('location')} />
      <TextField label="身份（如 学生 / 上班族）" {...text('identity')} />
      <TextField label="职业" {...text('occupation')} />
      <TagInput
        label="爱好"
        tags={portrait.hobbies}
        presetTags={HOBBIES}
        onChange={hobbies => change({ hobbies })}
      />
      <TagInput
        label="性格"
        tags={portrait.personality}
        presetTags={TRAITS}
        onChange={personality => change({ personality })}
      />
      <MbtiField {...text('mbti')} />
      <TextField label="工作情况" isTall {...text('work')} />
    </>
  );
}
