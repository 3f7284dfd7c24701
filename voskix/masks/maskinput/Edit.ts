export const digitsOf = (text: string): string => text.replace(/\D/g, '');
const withoutZeros = (digits: string): string => digits.replace(/^0+/, '');

/** Where a change ends in a field that does not tell its caret. */
function endOfChange(previous: string, text: string): number {
  let kept = 0;
  while (kept < text.length && kept < previous.length && text.at(-kept - 1) === previous.at(-kept - 1))
    kept++;
  return text.length - kept;
}

/** What a field held before an edit. */
export interface Held {
  readonly text: string;
  readonly start: number;
  readonly end: number;
}

/** An edit of a field's text: what was typed or pasted, what it took the place of, and what stands on either side. */
export class Edit {
  readonly before: string;
  readonly typed: string;
  readonly behind: string;
  readonly removed: string;

  constructor(
    readonly held: Held,
    text: string,
    caret: number | null,
  ) {
    const { text: previous } = held;
    const end = caret ?? endOfChange(previous, text);
    this.behind = text.slice(end);
    const removedEnd = previous.length - this.behind.length;
    const furthest = Math.min(end, removedEnd, held.start);
    let start = 0;
    while (start < furthest && text[start] === previous[start]) start++;
    this.before = text.slice(0, start);
    this.removed = previous.slice(start, Math.max(start, removedEnd));
    const typed = text.slice(start, end);
    // Blanks around a pasted text come from where it was copied.
    const isWhole = typed.length > 1 && !this.before && !this.behind;
    this.typed = isWhole ? typed.trim() : typed;
  }

  /** The edited text. */
  get text(): string {
    return this.before + this.typed + this.behind;
  }
  /** Where the edit ends in it. */
  get end(): number {
    return this.before.length + this.typed.length;
  }

  /**
   * Tells whether a mask leaves the digits beside the edit as they were: none may push out or join another. Those of
   * the mask itself, as in "+49 ###", may go with the last one that was typed.
   */
  keepsDigits(masked: string, placeholder: string): boolean {
    const digits = digitsOf(masked);
    const rest = digitsOf(this.before + this.behind);
    if (!this.typed) return digits.length >= rest.length - digitsOf(placeholder).length;
    return digits.startsWith(digitsOf(this.before)) && digits.endsWith(digitsOf(this.behind));
  }

  /** Tells whether anything of what was typed has come through a mask. */
  hasPassed(masked: string): boolean {
    // A zero in front makes room for the next digit: "05" is 5.
    const [now, rest] = [masked, this.before + this.behind].map(digitsOf) as [string, string];
    const isLonger = now.length > rest.length || withoutZeros(now).length > withoutZeros(rest).length;
    const isOther = masked !== this.held.text;
    return [...this.typed].some((char) => (/\d/.test(char) ? isLonger : isOther && masked.includes(char)));
  }
}
