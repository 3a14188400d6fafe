import { prepareZXingModule } from 'barcode-detector';
import { Asset } from 'expo-asset';

export { scanFromURLAsync as findCodes } from 'expo-camera';

/** Left alone, the decoder would fetch its code from somebody else's server. */
export function prepareDecoder(): void {
  const { uri } = Asset.fromModule(require('zxing-wasm/reader/zxing_reader.wasm'));
  prepareZXingModule({ overrides: { locateFile: () => uri } });
}
