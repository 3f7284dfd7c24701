import './SignaturePad.css';
import { type PointerEvent, useRef } from 'react';
import { text } from 'tavrin-common/ui/kit/text';
import { PAD, type Point, pathOf, type Stroke } from './strokes';

export interface SignaturePadProps {
  name: string;
  strokes: readonly Stroke[];
  /** Called when finger, pen or mouse is lifted. */
  onStroke: (stroke: Stroke) => void;
}

/** The line on which one signs. It is no part of the stored picture. */
const LINE_Y = 160;

type PadEvent = PointerEvent<SVGSVGElement>;

/** Gives every place that the pointer has passed since its last event, in the pad's own measures. */
function pointsOf({ currentTarget: pad, nativeEvent: event }: PadEvent): Point[] {
  const toPad = pad.getScreenCTM()?.inverse();
  const passed = event.getCoalescedEvents?.() ?? [];
  return (passed.length ? passed : [event]).map(({ clientX, clientY }) => {
    const { x, y } = new DOMPoint(clientX, clientY).matrixTransform(toPad);
    return [x, y];
  });
}

/** The place to sign. The stroke under the hand is drawn straight into the page, without React in between. */
export function SignaturePad({ name, strokes, onStroke }: SignaturePadProps) {
  const wetLine = useRef<SVGPathElement>(null);
  const hand = useRef<{ pointerId: number; isPen: boolean; points: Point[] }>(undefined);

  function draw(event: PadEvent): void {
    if (hand.current?.pointerId !== event.pointerId) return;
    hand.current.points.push(...pointsOf(event));
    wetLine.current?.setAttribute('d', pathOf(hand.current.points));
  }
  function begin(event: PadEvent): void {
    const isPen = event.pointerType === 'pen';
    // One pointer draws at a time. A pen takes over from a finger, which was then the hand that rests on the glass.
    if (event.button !== 0 || (hand.current && (!isPen || hand.current.isPen))) return;
    event.preventDefault();
    event.currentTarget.setPointerCapture(event.pointerId);
    hand.current = { pointerId: event.pointerId, isPen, points: [] };
    draw(event);
  }
  function end({ pointerId }: PadEvent): void {
    if (hand.current?.pointerId !== pointerId) return;
    onStroke(hand.current.points);
    hand.current = undefined;
    wetLine.current?.removeAttribute('d');
  }

  return (
    <svg
      className="signature-pad"
      role="img"
      aria-label={name}
      viewBox={`0 0 ${PAD.width} ${PAD.height}`}
      strokeWidth={PAD.lineWidth}
      onPointerDown={begin}
      onPointerMove={draw}
      onPointerUp={end}
      onPointerCancel={end}
    >
      <path className="signature-line" d={`M20 ${LINE_Y}H${PAD.width - 20}`} />
      {strokes.length === 0 && (
        <text x="20" y={LINE_Y - 8}>
          {text('Label_SignHere', 'Sign here')}
        </text>
      )}
      <path d={strokes.map(pathOf).join('') || undefined} />
      <path ref={wetLine} />
    </svg>
  );
}
