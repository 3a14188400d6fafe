import { Button } from '../controls/Button';
import { useAppTheme } from '../theme/theme';

/** A word at the right of a header. */
export function HeaderAction(props: {
  title: string;
  accessibilityLabel?: string;
  onPress(): void;
}) {
  const { colors } = useAppTheme();
  return (
    <Button type="ghost" size="small" textStyle={{ color: colors.action.accent }} {...props} />
  );
}
