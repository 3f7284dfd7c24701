/*
 * Turns switches from outside into the Switches that a Switchboard takes. The environment
 * variables are first split into the same shape as any other input, so both ways end in the one
 * check of readSwitches, which refuses with status 400.
 */
import { FeatureConstants } from 'tavrin-common/common/constants/FeatureConstants';
import { allSettings } from '../data/settings';
import { DemoTableIDs } from '../data/tables';
import { isFields } from '../http/input';
import { Refusal } from '../http/Refusal';
import { RIGHTS, type Switches } from './Switchboard';

/**
 * Own names only, so "toString" is no right.
 */
const isRight = (value: unknown): boolean => Object.hasOwn(RIGHTS, String(value));

const KINDS = {
  features: { names: FeatureConstants, fits: (value: unknown) => typeof value === 'boolean' },
  settings: {
    names: allSettings,
    // Null is refused too, as its type is "object".
    fits: (value: unknown) => typeof value !== 'object' && value !== undefined,
  },
  rights: { names: DemoTableIDs, fits: (value: unknown) => Array.isArray(value) && value.every(isRight) },
};

/** Checks switches that come from outside. A misspelt name is refused: it would switch nothing, unnoticed. */
export function readSwitches(given: unknown): Switches {
  if (!isFields(given)) throw new Refusal(400, 'The switches are no record');
  for (const [kind, values] of Object.entries(given)) {
    // An unknown group finds nothing, and the empty list leaves known undefined.
    const [, known] = Object.entries(KINDS).find(([name]) => name === kind) ?? [];
    if (!known || !isFields(values)) throw new Refusal(400, `"${kind}" is no group of switches`);
    for (const [name, value] of Object.entries(values)) {
      if (!Object.hasOwn(known.names, name))
        throw new Refusal(400, `There is no "${name}" among the ${kind}`);
      // An empty list of rights fits: it takes all rights to that table away.
      if (!known.fits(value)) throw new Refusal(400, `"${name}" cannot be set to ${JSON.stringify(value)}`);
    }
  }
  return given;
}

/**
 * A missing variable gives no words, and thus switches nothing.
 */
const words = (text = ''): readonly string[] => text.split(/\s+/).filter(Boolean);

/**
 * Only the first "=" divides: "a=b=c" becomes "a" and "b=c", and a word without "=" gets an empty
 * value.
 */
function pair(word: string): [name: string, value: string] {
  const [name = '', ...value] = word.split('=');
  return [name, value.join('=')];
}

/**
 * The switches that are given on the command line, each variable a list of words:
 * `DEMO_FEATURES="On -Off"`, `DEMO_SETTINGS="name=value"`, `DEMO_RIGHTS="Table=read,write"`.
 */
export const switchesOfEnvironment = (variables: Readonly<Record<string, string | undefined>>): Switches =>
  readSwitches({
    features: Object.fromEntries(
      words(variables.DEMO_FEATURES).map((word) => [word.replace(/^-/, ''), !word.startsWith('-')]),
    ),
    settings: Object.fromEntries(words(variables.DEMO_SETTINGS).map(pair)),
    rights: Object.fromEntries(
      words(variables.DEMO_RIGHTS)
        .map(pair)
        .map(([table, rights]) => [table, rights.split(',').filter(Boolean)]),
    ),
  });
