import type { Example } from './Example';

const files = import.meta.glob<Example>('../**/*.example.ts', { import: 'default' });

/**
 * The loader of each example, by its name, such as "ExpandableArea", in the order of the alphabet. Each is loaded
 * by itself, so a broken one harms no other.
 */
export const catalogue: ReadonlyMap<string, () => Promise<Example>> = new Map(
  Object.entries(files)
    .map(([file, load]) => [file.replace(/^.*\/|\.example\.ts$/g, ''), load] as const)
    .sort(([one], [other]) => one.localeCompare(other)),
);
