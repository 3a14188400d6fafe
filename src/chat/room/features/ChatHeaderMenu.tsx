import { BottomSheet, ListRow } from '../../../ui';
import { Icon } from '../../../ui/icons/Icon';

interface Props {
  visible: boolean;
  /** Also before any of the other three. */
  onClose(): void;
  onNewSchedule(): void;
  onNewMeeting(): void;
  onPickExisting(): void;
}

const ROWS = [
  { title: '新建日程', icon: 'calendar-plus', handler: 'onNewSchedule' },
  { title: '预定会议', icon: 'video-plus', handler: 'onNewMeeting' },
  { title: '选择已有日程', icon: 'format-list-bulleted', handler: 'onPickExisting' },
] as const;

/** How a schedule gets into the conversation. */
export function ChatHeaderMenu({ visible, onClose, ...handlers }: Props) {
  return (
    <BottomSheet visible={visible} title="创建" onClose={onClose}>
      {ROWS.map(({ title, icon, handler }) => (
        <ListRow
          key={handler}
          title={title}
          leading={<Icon name={icon} />}
          onPress={() => {
            onClose();
            handlers[handler]();
          }}
        />
      ))}
    </BottomSheet>
  );
}
