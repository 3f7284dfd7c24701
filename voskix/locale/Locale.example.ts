/*
 * Draws a table of samples: the current moment in each date pattern of the current culture's first
 * calendar, then one negative number in four styles.
 */
import $ from 'jquery';
import { example } from '../examples/Example';
import { Locale } from './Locale';
import type { DateFormats } from './state';

const rows = (entries: readonly (readonly [string, string | undefined])[]): JQuery[] =>
  entries.map(([name, text]) =>
    $('<tr>').append($('<th>', { scope: 'row', text: name }), $('<td>').append($('<bdi>', { text }))),
  );

export default example({
  about: 'Dates and numbers as the chosen culture writes them.',
  draw() {
    const { calendars = [] } = Locale.currentLocale.data;
    // Leaves out `separator` and `timeSeparator`, which are signs and not patterns.
    const formats = Object.keys(calendars[0]?.dateFormat ?? {}).filter((name) => !/separator/i.test(name));
    const now = new Date();
    // An Islamic calendar counts other months, so the date is converted before its patterns are
    // filled.
    const value = Locale.isIslamic() ? Locale.gregorianToUmalqura(now) : now;
    // The number shows sign, groups and cut decimals: as an integer with comma groups it is
    // -1,234,567.
    return $('<table class="samples">').append(
      rows(formats.map((name) => [name, Locale.formatDate(value, { date: name as keyof DateFormats })])),
      rows(
        (['decimal', 'integer', 'currency', 'percent'] as const).map((style) => [
          style,
          Locale.formatNumber(-1234567.891, { style }),
        ]),
      ),
    );
  },
});
