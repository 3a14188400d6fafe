import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { Input } from '../controls/Input';
import { AppText } from '../text/AppText';
import { type AppTheme, useThemedStyles } from '../theme/theme';
import { Answers } from './Answers';
import { AppModal } from './AppModal';

interface Props extends FormProps {
  visible: boolean;
  title: string;
}

interface FormProps {
  description?: string;
  initialText?: string;
  placeholder: string;
  maxLength?: number;
  submitLabel?: string;
  /** The keyboard neither corrects nor capitalises. */
  isVerbatim?: boolean;
  onClose(): void;
  /** The dialog stays open meanwhile, and afterwards too: close it when the text has arrived. */
  onSubmit(text: string): unknown;
}

/** Asks for one line of text, and begins anew each time it opens. */
export function TextDialog({ visible, title, ...form }: Props) {
  return (
    <AppModal visible={visible} title={title} onClose={form.onClose}>
      <Form {...form} />
    </AppModal>
  );
}

function Form(props: FormProps) {
  const {
    description,
    initialText = '',
    placeholder,
    maxLength,
    submitLabel = '确定',
    isVerbatim,
    onClose,
    onSubmit,
  } = props;
  const styles = useThemedStyles(createStyles);
  const [text, setText] = useState(initialText);
  const [isBusy, setIsBusy] = useState(false);

  const submit = async () => {
    if (isBusy) return;
    setIsBusy(true);
    try {
      await onSubmit(text.trim());
    } finally {
      setIsBusy(false);
    }
  };

  return (
    <>
      {!!description && (
        <AppText tone="secondary" style={styles.description}>
          {description}
        </AppText>
      )}
      <Input
        accessibilityLabel={placeholder}
        placeholder={placeholder}
        value={text}
        onChangeText={setText}
        onSubmitEditing={submit}
        maxLength={maxLength}
        {...(isVerbatim && { autoCapitalize: 'none', autoCorrect: false })}
        autoFocus
      />
      <Answers
        confirmText={submitLabel}
        loading={isBusy}
        style={styles.answers}
        onConfirm={submit}
        onCancel={onClose}
      />
    </>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    description: { marginBottom: spacing.space3 },
    // The field keeps the room above them.
    answers: { paddingTop: 0 },
  });
