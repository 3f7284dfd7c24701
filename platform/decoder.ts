// Loaded only when something is scanned. One decoder gives the same result in every browser.
import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader';
import wasm from 'zxing-wasm/reader/zxing_reader.wasm?url';

// The decoder's program comes with the app: by default it would be fetched from the network.
prepareZXingModule({
  overrides: {
    locateFile: (path: string, prefix: string) => (path.endsWith('.wasm') ? wasm : prefix + path),
  },
});

export interface Code {
  /** The code's text, exactly as it was coded. */
  text: string;
  format: string;
}

export async function decode(picture: Blob | ImageData): Promise<Code | undefined> {
  const [code] = await readBarcodes(picture, { maxNumberOfSymbols: 1, textMode: 'Plain' });
  return code && { text: code.text, format: code.format };
}
