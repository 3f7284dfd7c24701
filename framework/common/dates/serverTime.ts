const DATE_TEXT = /^\s*(\d{4}-\d\d-\d\d)(?:[T ](\d\d:\d\d(?::\d\d(?:\.\d+)?)?))?\s*(Z|[+-]\d\d:?\d\d)?\s*$/i;

/** Gives a date text's time in epoch ms, and whether it names its zone; without one it is read as UTC. */
export function parseDateText(text: string): { time: number; hasZone: boolean } {
  const [, date, clock = '00:00', zone] = DATE_TEXT.exec(text) ?? [];
  return { time: date ? Date.parse(`${date}T${clock}${zone ?? 'Z'}`) : Number.NaN, hasZone: Boolean(zone) };
}

/** The server's date texts are UTC without saying so. */
export const serverTime = {
  /** Gives a UTC text as epoch ms; NaN when the text is no date. */
  utcDateTimeToEpochTime: (text: string | null | undefined): number => parseDateText(text ?? '').time,
  /** Gives a time as UTC text to the second, as the server writes it. */
  epochTimeToUTCDateTime: (time: number): string => new Date(time).toISOString().slice(0, 19),
  addZToUTCDateTime: (text: string): string => (!text || parseDateText(text).hasZone ? text : `${text}Z`),
};
