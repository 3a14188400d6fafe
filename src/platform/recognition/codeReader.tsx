/** Reads QR codes, from the back camera and from pictures. */
import { CameraView } from 'expo-camera';
import { Platform, StyleSheet } from 'react-native';
import { files } from '../storage/files';
import { findCodes, prepareDecoder } from './codeDecoder';

prepareDecoder();

/** With a torch. A computer's camera looks at the person, and never at its own screen. */
export const hasBackCamera = Platform.OS !== 'web';

interface CodeCameraProps {
  isTorchOn: boolean;
  /** Called again and again while a code is in view. */
  onCode(text: string): void;
  onError(): void;
}

/** The live picture; it fills its parent. */
export function CodeCamera({ isTorchOn, onCode, onError }: CodeCameraProps) {
  return (
    <CameraView
      style={StyleSheet.absoluteFill}
      facing="back"
      enableTorch={isTorchOn}
      barcodeScannerSettings={{ barcodeTypes: ['qr'] }}
      // On Android `data` is what one would show of it: a number without "tel:", a network without password.
      onBarcodeScanned={({ data, raw = data }) => raw && onCode(raw)}
      onMountError={onError}
    />
  );
}

/** The text of a QR code in a local picture, else that of a bar code; null when it has neither. */
export async function scanPicture(path: string): Promise<string | null> {
  const { uri, release } = await files.show(path);
  const codes = await findCodes(uri, ['qr', 'code128', 'code39', 'ean13', 'ean8']).finally(release);
  return (codes.find(({ type }) => /qr/i.test(type)) ?? codes[0])?.data || null;
}
