import { files } from 'platform/files';

/** Markers of a JPEG file's segments. */
const EXIF_OR_XMP = 0xe1;
const IPTC = 0xed;
const PICTURE = 0xda;
const ORIENTATION_TAG = 0x0112;

/** How the camera was held, 1 to 8; undefined when the segment does not say. */
function orientationIn(segment: DataView): number | undefined {
  const start = 10; // behind the marker, the length and "Exif"
  try {
    const isLittleEndian = segment.getUint16(start) === 0x4949;
    const list = start + segment.getUint32(start + 4, isLittleEndian);
    for (let left = segment.getUint16(list, isLittleEndian), entry = list + 2; left > 0; left--, entry += 12)
      if (segment.getUint16(entry, isLittleEndian) === ORIENTATION_TAG)
        return segment.getUint16(entry + 8, isLittleEndian);
  } catch {
    // it ends too early
  }
  return undefined;
}

/** A segment that says nothing but how the camera was held. */
const orientationSegment = (orientation: number): Uint8Array<ArrayBuffer> =>
  Uint8Array.of(
    ...[0xff, EXIF_OR_XMP, 0, 34, 0x45, 0x78, 0x69, 0x66, 0, 0], // "Exif"
    ...[0x4d, 0x4d, 0, 42, 0, 0, 0, 8, 0, 1], // one entry
    ...[0x01, 0x12, 0, 3, 0, 0, 0, 1, 0, orientation, 0, 0, 0, 0, 0, 0],
  );

/** The photo without what the camera noted about it, such as the place. It still stands upright. Other files stay as they are. */
export async function withoutPlace(file: File): Promise<File> {
  const [first, second] = new Uint8Array(await file.slice(0, 2).arrayBuffer()); // a long video is not read as a whole
  if (first !== 0xff || second !== 0xd8) return file;
  const content = await file.arrayBuffer();
  const bytes = new Uint8Array(content);
  const view = new DataView(content);
  const parts = [bytes.subarray(0, 2)];
  let at = 2;
  while (at + 4 <= bytes.length && bytes[at] === 0xff && bytes[at + 1] !== PICTURE) {
    const end = Math.min(at + 2 + view.getUint16(at + 2), bytes.length);
    const marker = bytes[at + 1];
    const orientation = marker === EXIF_OR_XMP && orientationIn(new DataView(content, at, end - at));
    if (orientation) parts.push(orientationSegment(orientation));
    else if (marker !== EXIF_OR_XMP && marker !== IPTC) parts.push(bytes.subarray(at, end));
    at = end;
  }
  parts.push(bytes.subarray(at));
  return new File(parts, file.name, { type: file.type, lastModified: file.lastModified });
}

/** What leaves the device of a picked file, as a data URL. The office needs the picture, not where the technician was. */
export const pickedContent = async (file: File): Promise<string> =>
  files.asDataUrl(await withoutPlace(file).catch(() => file));
