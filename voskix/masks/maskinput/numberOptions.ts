// The options of a number mask that follow from older settings and from the culture.
import { cultureOf } from '../../locale/calendar';
import type { PatternOptions } from '../constants';

/** Reads a picture of a number such as "#,###.00". Its signs are the culture's, also when that becomes another. */
export function readNumberPicture(picture: string, options: PatternOptions): void {
  const { symbols } = options;
  if (picture.includes('-')) {
    options.allowNegative = true;
    options.symbols = { ...symbols, negative: '-' };
  }
  options.allowThousandsSeparator = picture.includes(symbols?.thousands ?? cultureOf().numbers?.group ?? ',');
  const [integer = '', fraction = ''] = picture.split(symbols?.decimal ?? '.');

  const places = (part: string): number => part.replace(/[^#0]/g, '').length;
  options.integerLimit = places(integer);
  if (places(fraction)) {
    options.allowDecimal = true;
    options.decimalLimit = places(fraction);
  }
}

/** The current culture's sign for money or per cent, before or behind the number as the culture writes it. */
export function signOptions(showSymbol: string | undefined): Pick<PatternOptions, 'prefix' | 'suffix'> {
  if (showSymbol !== 'currency' && showSymbol !== 'percent') return {};
  const { currencyFormat = '¤###', currencySign = '$', numbers } = cultureOf();
  const isMoney = showSymbol === 'currency';
  const format = isMoney ? currencyFormat : (numbers?.percentFormat ?? '### %').replace('¤', '%');
  const at = format.indexOf(isMoney ? '¤' : '%');
  if (at < 0) return {};
  const sign = isMoney ? currencySign : (numbers?.percentSign ?? '%');
  return at === 0 ? { prefix: sign } : { suffix: (/\s*$/.exec(format.slice(0, at))?.[0] ?? '') + sign };
}
