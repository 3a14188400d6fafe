import { updateOwnProfile } from '../../auth/profile';
import { userApi } from '../../auth/userApi';
import type { PickedPhoto } from '../../media/pick/pick';
import { pickAvatar, uploadAvatar } from '../../media/upload/avatar';
import { showAlert } from '../../platform/dialogs/alert';
import { useAction } from '../../ui';

interface Words {
  done: string;
  failure: string;
  failureTitle?: string;
}

/** Lets the user pick a new picture of themselves. It is busy from when they have picked one. */
export function useAvatarChange({ done, ...failure }: Words) {
  const { run, isBusy } = useAction(saveAvatar, {
    ...failure,
    onDone: () => showAlert('提示', done),
  });
  const start = async () => {
    const photo = !isBusy && (await pickAvatar());
    if (photo) await run(photo);
  };
  return { start, isBusy };
}

async function saveAvatar(photo: PickedPhoto): Promise<void> {
  const avatar = await uploadAvatar(photo);
  await userApi.updateAvatar(avatar);
  await updateOwnProfile({ avatar });
}
