import BarcodeScanning, { BarcodeFormat } from '@react-native-ml-kit/barcode-scanning';
import { scanFromURLAsync } from 'expo-camera';
import { Platform } from 'react-native';

/** A phone's decoder is part of the app. */
export function prepareDecoder(): void {}

const FORMATS = {
  qr: BarcodeFormat.QR_CODE,
  code128: BarcodeFormat.CODE_128,
  code39: BarcodeFormat.CODE_39,
  ean13: BarcodeFormat.EAN_13,
  ean8: BarcodeFormat.EAN_8,
};

/** The codes in a picture. */
export async function findCodes(uri: string, types: (keyof typeof FORMATS)[]) {
  if (Platform.OS !== 'android') return scanFromURLAsync(uri, types);
  // The camera's module gives up on a phone without Google Play; the decoder in it doesn't need that.
  const codes = await BarcodeScanning.scan(uri);
  return types.flatMap(type =>
    codes
      .filter(({ format }) => format === FORMATS[type])
      .map(({ value }) => ({ type, data: value })),
  );
}
