/** Exported customer lists lie among the app's documents, until the person signs out. */
import { files } from '../../platform/storage/files';

export const newExportPath = () => `${files.documentDirectory}/customer_list_${Date.now()}.xlsx`;

export async function removeExports(): Promise<void> {
  // A browser has no such directory before something is written into it.
  if (!(await files.exists(files.documentDirectory))) return;
  for (const name of await files.list(files.documentDirectory)) {
    if (/^customer_list_\d+\.xlsx$/.test(name))
      await files.remove(`${files.documentDirectory}/${name}`);
  }
}
