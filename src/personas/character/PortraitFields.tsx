import type { UserPortrait } from '../persona';
import { HOBBIES, TRAITS, type Variant, WORDS } from './choices';
import { Heading, MbtiField, TextField } from './fields';
import { TagInput } from './TagInput';

interface Props {
  variant: Variant;
  portrait: UserPortrait;
  onChange(changes: Partial<UserPortrait>): void;
}

export function PortraitFields({ variant, portrait, onChange }: Props) {
  const words = WORDS[variant];
  const text = (name: Exclude<keyof UserPortrait, 'hobbies' | 'personality'>) => ({
    value: portrait[name],
    onChange: (value: string) => onChange({ [name]: value }),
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
        onChange={hobbies => onChange({ hobbies })}
      />
      <TagInput
        label="性格"
        tags={portrait.personality}
        presetTags={TRAITS}
        onChange={personality => onChange({ personality })}
      />
      <MbtiField {...text('mbti')} />
      <TextField label="工作情况" isTall {...text('work')} />
    </>
  );
}
