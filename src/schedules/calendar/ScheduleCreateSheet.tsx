import { BottomSheet, ListRow } from '../../ui';
import { Icon } from '../../ui/icons/Icon';

interface Props {
  visible: boolean;
  /** Also before either of the other two. */
  onClose(): void;
  onCreateSchedule(): void;
  onCreateMeeting(): void;
}

export function ScheduleCreateSheet({
  visible,
  onClose,
  onCreateSchedule,
  onCreateMeeting,
}: Props) {
  const pick = (create: () => void) => () => {
    onClose();
    create();
  };
  return (
    <BottomSheet visible={visible} title="新建" onClose={onClose}>
      <ListRow
        title="新建日程"
        leading={<Icon name="calendar-plus" />}
        onPress={pick(onCreateSchedule)}
      />
      <ListRow
        title="预定会议"
        leading={<Icon name="video-plus" />}
        onPress={pick(onCreateMeeting)}
      />
    </BottomSheet>
  );
}
