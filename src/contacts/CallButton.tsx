import { useState } from 'react';
import { navigateToCall, openRoute } from '../core/navigation/navigation';
import { UserRoleEnum } from '../im/people/bots';
import { CallTypeModal } from '../people/CallTypeModal';
import type { Person } from '../people/person';
import { Button } from '../ui';

/** A person is called; with a persona the user talks at once. */
export function CallButton({ person, roleId }: { person: Person; roleId?: number }) {
  const [isChoosing, setIsChoosing] = useState(false);
  return (
    <>
      <Button
        title="语音视频"
        type="secondary"
        size="large"
        onPress={() =>
          roleId === UserRoleEnum.ROLE_PERSONA
            ? openRoute('RobotFace', { personaUsername: person.userId })
            : setIsChoosing(true)
        }
      />
      <CallTypeModal
        visible={isChoosing}
        onCancel={() => setIsChoosing(false)}
        onSelect={callType => {
          setIsChoosing(false);
          navigateToCall({
            remoteUserId: person.userId,
            remoteUserName: person.name,
            remoteUserAvatar: person.avatar,
            callType,
            callMode: 'single',
          });
        }}
      />
    </>
  );
}
