import type { Example } from './Example';

const files = import.meta.glob<Example>('../**/*.example.ts', { import: 'default' });

const nameOf = (file: string): string => file.replace(/^.*\/|\.example\.ts$/g, '');

/**
 * The loader of each example, by its name, such as "ExpandableArea", in the order of the alphabet. Each is loaded
 * by itself, so a broken one harms no other.
 */
export const catalogue: ReadonlyMap<string, () => Promise<Example>> = new Map(
  Object.entries(files)
    .map(([file, load]) => [nameOf(file), load] as const)
    .sort(([one], [other]) => one.localeCompare(other)),
);

const BASICS = 'Basics';
/** The folders whose examples make a chapter. Those of all other folders are basics. */
const FOLDERS: Readonly<Record<string, readonly string[]>> = {
  Fields: ['fields', 'masks', 'validation', 'editor'],
  'Dates and times': ['dates'],
  'Buttons, dialogs, messages': ['overlays'],
  'Navigation and layout': ['navigation'],
  'Lists, tabs, steps': ['lists'],
  'Data grid': ['datagrid'],
  Charts: ['charts'],
  'Moving and placing': ['motion'],
};

const chapterOf = (file: string): string =>
  Object.entries(FOLDERS).find(([, folders]) => folders.some((one) => file.startsWith(`../${one}/`)))?.[0] ??
  BASICS;

/** The names of the examples, by the title of their chapter. */
export const chapters: ReadonlyMap<string, readonly string[]> = new Map(
  [BASICS, ...Object.keys(FOLDERS)].map((title) => [
    title,
    Object.keys(files)
      .filter((file) => chapterOf(file) === title)
      .map(nameOf)
      .sort((one, other) => one.localeCompare(other)),
  ]),
);
