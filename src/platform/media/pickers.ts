import { getDocumentAsync } from 'expo-document-picker';
import {
  getPendingResultAsync,
  type ImagePickerAsset,
  launchCameraAsync,
  launchImageLibraryAsync,
  requestCameraPermissionsAsync,
  UIImagePickerPreferredAssetRepresentationMode,
  VideoExportPreset,
} from 'expo-image-picker';
import { dialogsSettled } from '../dialogs/turns';
import { PermissionRefusedError } from '../privacy/permissions.types';
import type { Picked, Pickers } from './pickers.types';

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
    if (!(await requestCameraPermissionsAsync()).granted) throw new PermissionRefusedError();
    await dialogsSettled();
    const photo = (await launchCameraAsync({ quality: 0.9 })).assets?.[0];
    return photo ? pickedOf(photo) : null;
  },

  async left() {
    const result = await getPendingResultAsync();
    return (result && 'assets' in result && result.assets?.map(pickedOf)) || [];
  },

  async documents({ mimeType: type = '*/*', multiple = false }) {
    await dialogsSettled();
    const { assets } = await getDocumentAsync({ type, multiple, copyToCacheDirectory: true });
    return (
      assets?.map(({ uri, name, size, mimeType }) => ({ path: uri, name, size, mimeType })) ?? []
    );
  },
};

const pickedOf = (asset: ImagePickerAsset): Picked => ({
  path: asset.uri,
  name: asset.fileName ?? undefined,
  size: asset.fileSize,
  mimeType: asset.mimeType,
  width: asset.width,
  height: asset.height,
  duration: asset.duration ? asset.duration / 1000 : undefined,
});
