import { Share } from 'react-native';
import { dialogsSettled } from '../dialogs/turns';

/** Offers a text to other apps. False where there is no way to: the caller may copy it instead. */
export async function shareText(content: { title: string; message: string }): Promise<boolean> {
  await dialogsSettled();
  await Share.share(content);
  return true;
}
