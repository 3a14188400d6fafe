import { File } from 'expo-file-system';
import { Asset } from 'expo-media-library';
import { shareAsync } from 'expo-sharing';
import { Platform } from 'react-native';
import { dialogsSettled } from '../dialogs/turns';
import { files } from '../storage/files';
import { toFileUri } from '../storage/paths';
import type { HandOver } from './handOver.types';

export const handOver: HandOver = {
  async open(path, { mimeType, name }) {
    await dialogsSettled();
    const file = new File(toFileUri(path));
    // An iPhone's own viewer doesn't know an archive or a drawing. Another app may.
    if (Platform.OS === 'ios' && !(await file.canPreview())) await shareAsync(file.uri);
    else await file.preview({ mimeType, title: name });
  },

  async share(path, { mimeType, message }) {
    await dialogsSettled();
    await shareAsync(toFileUri(path), { mimeType, dialogTitle: message });
  },

  async saveToLibrary(path, { name }) {
    // The library takes the kind from the extension, which a cached copy may lack.
    const named = `${files.temporaryDirectory}/${name}`;
    await files.copy(path, named);
    try {
      await Asset.create(named);
    } finally {
      await files.remove(named);
    }
  },
};
