import { type DocumentPickerAsset, getDocumentAsync } from 'expo-document-picker';
import {
  getPendingResultAsync,
  type ImagePickerAsset,
  launchCameraAsync,
  launchImageLibraryAsync,
  UIImagePickerPreferredAssetRepresentationMode,
  VideoExportPreset,
} from 'expo-image-picker';
import { dialogsSettled } from '../dialogs/turns';
import { files } from '../storage/files';
import { safeFileName } from '../storage/paths';
import { uuid } from '../system/crypto';
import type { Picked, Pickers } from './pickers.types';

/** It is there as long as the camera is open, and when the app has ended behind that. */
const CAMERA_IS_OPEN = `${files.cacheDirectory}/camera-is-open`;
/** Where the library has the camera put its photo. */
const PHOTOS = `${files.cacheDirectory}/ImagePicker`;

export const pickers: Pickers = {
  async fromAlbum({ limit, withVideos, isSquare, onCopying }) {
    await dialogsSettled();
    onCopying?.();
    const { assets } = await launchImageLibraryAsync({
      mediaTypes: withVideos ? ['images', 'videos'] : ['images'],
      allowsMultipleSelection: limit > 1,
      selectionLimit: limit,
      orderedSelection: true,
      allowsEditing: isSquare,
      aspect: [1, 1],
      videoExportPreset: VideoExportPreset.HighestQuality,
      // JPEG in place of HEIC, which other people's phones may not show.
      preferredAssetRepresentationMode: UIImagePickerPreferredAssetRepresentationMode.Compatible,
    });
    return assets?.map(pickedOf) ?? [];
  },

  async fromCamera() {
    await dialogsSettled();
    await files.writeText(CAMERA_IS_OPEN, '');
    const { assets } = await launchCameraAsync({ quality: 0.9 }).finally(() =>
      files.remove(CAMERA_IS_OPEN),
    );
    const photo = assets?.[0];
    return photo ? pickedOf(photo) : null;
  },

  async left() {
    const result = await getPendingResultAsync();
    const assets = result && 'assets' in result && result.assets;
    return assets ? assets.map(pickedOf) : photoLeft();
  },

  async documents({ mimeType: type = '*/*', multiple = false }) {
    await dialogsSettled();
    const { assets } = await getDocumentAsync({ type, multiple, copyToCacheDirectory: true });
    return Promise.all((assets ?? []).map(underItsName));
  },
};

/** The library calls its copies by numbers, and an app that is to open one would show that. */
async function underItsName({ uri, name, size, mimeType }: DocumentPickerAsset): Promise<Picked> {
  const [extension = ''] = /\.\w{1,10}$/.exec(name) ?? [];
  const stem = safeFileName(name.slice(0, name.length - extension.length));
  const path = `${files.cacheDirectory}/picked/${uuid()}/${stem}${extension}`;
  await files.move(uri, path);
  return { path, name, size, mimeType };
}

/** Where the system has ended the whole app, the library has forgotten what it asked the camera for. */
async function photoLeft(): Promise<Picked[]> {
  if (!(await files.exists(CAMERA_IS_OPEN))) return [];
  const { modifiedAt: since } = await files.stat(CAMERA_IS_OPEN);
  await files.remove(CAMERA_IS_OPEN);
  const paths = (await files.list(PHOTOS)).map(name => `${PHOTOS}/${name}`);
  const found = await Promise.all(paths.map(async path => ({ path, ...(await files.stat(path)) })));
  return found
    .filter(({ size, modifiedAt }) => size > 0 && modifiedAt >= since)
    .map(({ path }) => ({ path, mimeType: 'image/jpeg' }));
}

const pickedOf = (asset: ImagePickerAsset): Picked => ({
  path: asset.uri,
  name: asset.fileName ?? undefined,
  size: asset.fileSize,
  mimeType: asset.mimeType,
  width: asset.width,
  height: asset.height,
  duration: asset.duration ? asset.duration / 1000 : undefined,
});
