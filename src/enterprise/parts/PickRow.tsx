import type { ComponentProps } from 'react';
import { ListRow, useAppTheme } from '../../ui';
import { Icon } from '../../ui/icons/Icon';

/** One of several, of which the chosen has a tick. */
export function PickRow(props: ComponentProps<typeof ListRow> & { selected: boolean }) {
  const { colors } = useAppTheme();
  return (
    <ListRow
      showChevron={false}
      trailing={props.selected && <Icon name="check" size={20} color={colors.action.accent} />}
      {...props}
    />
  );
}
