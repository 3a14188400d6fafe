import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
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

interface Draft {
  text?: string;
}

/** Asks for one line of text, and begins anew each time it opens. */
export function TextDialog({ visible, title, ...form }: Props) {
  // An iPhone takes the dialog away for as long as a call rings.
  const [draft] = useState<Draft>({});
  useEffect(() => {
    if (!visible) draft.text = undefined;
  }, [visible, draft]);
  return (
    <AppModal visible={visible} title={title} onClose={form.onClose}>
      <Form {...form} draft={draft} />
    </AppModal>
  );
}

function Form(props: FormProps & { draft: Draft }) {
  const {
    description,
    initialText = '',
    placeholder,
    maxLength,
    submitLabel = '确定',
    isVerbatim,
    onClose,
    onSubmit,
    draft,
  } = props;
  const styles = useThemedStyles(createStyles);
  const [text, setText] = useState(draft.text ?? initialText);
  const [isBusy, setIsBusy] = useState(false);

  const type = (typed: string) => {
    draft.text = typed;
    setText(typed);
  };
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
        // Above a keyboard it may be all that has to give way.
        <ScrollView style={styles.description}>
          <AppText tone="secondary">{description}</AppText>
        </ScrollView>
      )}
      <Input
        accessibilityLabel={placeholder}
        placeholder={placeholder}
        value={text}
        onChangeText={type}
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
    description: { flexGrow: 0, marginBottom: spacing.space3 },
    // The field keeps the room above them.
    answers: { paddingTop: 0 },
  });
