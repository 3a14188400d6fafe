import { prepareZXingModule } from 'barcode-detector';
import { Asset } from 'expo-asset';

/** Left alone, the decoder would fetch its code from somebody else's server. */
export function prepareDecoder(): void {
  const { uri } = Asset.fromModule(require('zxing-wasm/reader/zxing_reader.wasm'));
  prepareZXingModule({ overrides: { locateFile: () => uri } });
}
