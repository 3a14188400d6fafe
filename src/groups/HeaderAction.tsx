import { Button, useAppTheme } from '../ui';

/** A word at the right of a header. */
export function HeaderAction({ title, onPress }: { title: string; onPress(): void }) {
  const { colors } = useAppTheme();
  return (
    <Button
      type="ghost"
      size="small"
      title={title}
      textStyle={{ color: colors.action.accent }}
      onPress={onPress}
    />
  );
}
