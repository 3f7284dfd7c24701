// A signature as lines on a pad of fixed measures. The screen only scales them, so turning the device loses nothing.
export type Point = readonly [x: number, y: number];
export type Stroke = readonly Point[];

export const PAD = { width: 360, height: 210, lineWidth: 4 } as const;
/** Pixels of the stored picture for each unit of the pad. */
const PICTURE_SCALE = 2;
/** A finger that only taps still moves by about this much. */
const TAP_SIZE = 6;

const distance = ([x1, y1]: Point, [x2, y2]: Point): number => Math.hypot(x2 - x1, y2 - y1);
const between = ([x1, y1]: Point, [x2, y2]: Point): Point => [(x1 + x2) / 2, (y1 + y2) / 2];
const written = (point: Point): string => point.map((value) => value.toFixed(1)).join(' ');

/** Whether a line was drawn on the pad. Dots alone are no signature. */
export const isSigned = (strokes: readonly Stroke[]): boolean =>
  strokes.some(([first, ...rest]) => first && rest.some((point) => distance(first, point) > TAP_SIZE));

/** Gives a stroke as path data: curves from midpoint to midpoint, so that a quick hand leaves no corners. */
export function pathOf(stroke: Stroke): string {
  const [first] = stroke;
  if (!first) return '';
  const curves = stroke.map(
    (point, index) => `Q${written(point)} ${written(between(point, stroke[index + 1] ?? point))}`,
  );
  return `M${written(first)}${curves.join('')}h0.1`; // a line without length would not be painted as a dot
}

/** Paints the strokes black on a transparent ground, and gives that as PNG in base64. */
export function pictureOf(strokes: readonly Stroke[]): string {
  const canvas = document.createElement('canvas');
  canvas.width = PAD.width * PICTURE_SCALE;
  canvas.height = PAD.height * PICTURE_SCALE;
  const pen = canvas.getContext('2d');
  if (!pen) throw new Error('The device has no memory left for a picture');
  pen.scale(PICTURE_SCALE, PICTURE_SCALE);
  pen.lineWidth = PAD.lineWidth;
  pen.lineCap = 'round';
  pen.lineJoin = 'round';
  for (const stroke of strokes) pen.stroke(new Path2D(pathOf(stroke)));
  const dataUrl = canvas.toDataURL('image/png');
  return dataUrl.slice(dataUrl.indexOf(',') + 1);
}
