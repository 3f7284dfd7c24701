import { parseNumber } from '../../locale/parseNumber';
import type { PatternOptions } from '../constants';

const digitsOf = (text: string): string => text.replace(/\D/g, '');
const withoutZeros = (digits: string): string => digits.replace(/^0+/, '');

/** Where a change ends in a field that does not tell its caret. */
function endOfChange(previous: string, text: string): number {
  let kept = 0;
  while (kept < text.length && kept < previous.length && text.at(-kept - 1) === previous.at(-kept - 1))
    kept++;
  return text.length - kept;
}

/** An edited text, cut at both ends of what was typed or pasted, and what it has lost there. */
export class Edit {
  readonly before: string;
  readonly typed: string;
  readonly behind: string;
  readonly removed: string;

  constructor(previous: string, text: string, caret = endOfChange(previous, text)) {
    this.behind = text.slice(caret);
    const end = previous.length - this.behind.length;
    let start = 0;
    while (start < Math.min(caret, end) && text[start] === previous[start]) start++;
    this.before = text.slice(0, start);
    this.typed = text.slice(start, caret);
    this.removed = previous.slice(start, Math.max(start, end));
  }

  /**
   * Tells whether a mask leaves the digits beside the edit as they were: none may push out or join another. Those of
   * the mask itself, as in "+49 ###", may go with the last one that was typed.
   */
  keepsDigits(masked: string, placeholder: string, isNumber: boolean): boolean {
    const trim = isNumber ? withoutZeros : String;
    const digits = trim(digitsOf(masked));
    const rest = trim(digitsOf(this.before + this.behind));
    if (!this.typed) return digits.length >= rest.length - digitsOf(placeholder).length;
    return digits.startsWith(trim(digitsOf(this.before))) && digits.endsWith(digitsOf(this.behind));
  }

  /** Tells whether what was pasted would become a number only by joining its digits, as "5.3.2024" would. */
  joinsDigits({ locale, symbols }: PatternOptions): boolean {
    const digits = /\d.*\d/s.exec(this.typed)?.[0];
    const signs = { locale, decimal: symbols?.decimal, group: symbols?.thousands };
    return digits !== undefined && Number.isNaN(parseNumber(digits, signs));
  }
}
