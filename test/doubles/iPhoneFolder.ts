/** The app's files lie where an iPhone has them today. To be imported before what uses them. */
import { Directory, Paths } from 'expo-file-system';

const place = (path: string) =>
  new Directory(`file:///var/mobile/Containers/Data/Application/TODAY/${path}`);

jest.spyOn(Paths, 'document', 'get').mockReturnValue(place('Documents'));
jest.spyOn(Paths, 'cache', 'get').mockReturnValue(place('Library/Caches'));

/** Where the same file lay before the app was updated. */
export const beforeUpdate = (path: string) => path.replace('/TODAY/', '/YESTERDAY/');
