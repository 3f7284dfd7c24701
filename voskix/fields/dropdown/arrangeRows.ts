// The order of the list: which option stands under which header.
import { translate } from '../../locale/translate';
import type { DropdownSettings } from './settings';

/** Options that follow each other, with the header above them. Options outside the groups have none. */
export interface Section {
  readonly header?: string;
  readonly options: readonly HTMLOptionElement[];
}

const chosenAmong = (options: readonly HTMLOptionElement[]) => options.filter((option) => option.selected);
const othersAmong = (options: readonly HTMLOptionElement[]) => options.filter((option) => !option.selected);

/**
 * Starts a section whenever the parent differs from that of the option before, so the options must
 * come in document order: parents A, A, B, A would give three sections, two of them for A.
 */
function byGroup(options: readonly HTMLOptionElement[]): Section[] {
  const sections: { header?: string; options: HTMLOptionElement[] }[] = [];
  let parent: Node | null = null;
  for (const option of options) {
    if (option.parentNode !== parent) {
      parent = option.parentNode;
      sections.push({
        header: parent instanceof HTMLOptGroupElement ? parent.label : undefined,
        options: [],
      });
    }
    sections.at(-1)?.options.push(option);
  }
  return sections;
}

export function sectionsOf(
  options: readonly HTMLOptionElement[],
  { moveSelected, selectedTextString, allTextString }: DropdownSettings,
): Section[] {
  const groups = byGroup(options);
  const hasGroups = groups.some((group) => group.header !== undefined);
  if (moveSelected === 'none') return groups;
  // Without a group that has a header, `group` goes on to the code below and is arranged as one
  // list.
  if (moveSelected === 'group' && hasGroups)
    return groups.map((group) => ({
      ...group,
      options: [...chosenAmong(group.options), ...othersAmong(group.options)],
    }));
  const others = othersAmong(options);
  // With A, B and C in no group and B chosen, this gives B under the first header, then A and C
  // under the second. The filter drops a section without options, so no header stands alone when
  // nothing or everything is chosen.
  return [
    { header: selectedTextString || translate('Selection'), options: chosenAmong(options) },
    ...(hasGroups ? byGroup(others) : [{ header: allTextString || translate('All'), options: others }]),
  ].filter((section) => section.options.length);
}
