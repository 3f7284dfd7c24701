/** A condition of a statement and the values of its placeholders. */
export type Condition = readonly [sql: string, ...values: unknown[]];

/** The capital and small forms of a letter that are one character each: "ß" has no other. */
const formsOf = (letter: string): string =>
  [...new Set([letter, letter.toLowerCase(), letter.toUpperCase()])]
    .filter((form) => [...form].length === 1)
    .join('');

/**
 * Makes the condition that an SQL expression contains a text in any letter case, its wildcards taken literally. Every
 * search of local tables uses it. SQLite's `LIKE` folds only the letters A to Z; any other letter is looked for in
 * both its forms, with `GLOB`.
 */
export function containsText(expression: string, text: string): Condition {
  const wanted = text.normalize('NFC');
  if (wanted.toLowerCase() === wanted.toUpperCase() || /^[\0-\x7f]*$/.test(wanted))
    return [`${expression} LIKE ? ESCAPE '\\'`, `%${wanted.replace(/[\\%_]/g, '\\$&')}%`];
  const pattern = [...wanted].map((letter) => {
    const forms = formsOf(letter);
    return forms.length > letter.length || /[*?[]/.test(letter) ? `[${forms}]` : letter;
  });
  return [`${expression} GLOB ?`, `*${pattern.join('')}*`];
}
