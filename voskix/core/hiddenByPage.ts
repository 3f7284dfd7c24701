import $ from 'jquery';

const PRESSED = ':checkbox, :radio, :file';

/** The labels of an input that is pressed. They stand for it in a bar. */
export const labelsOf = (input: JQuery): JQuery =>
  $([...((input.filter(PRESSED)[0] as HTMLInputElement | undefined)?.labels ?? [])]);

/**
 * Whether the page has hidden an item of a bar or a menu, in whatever way. A menu that offers such items elsewhere has
 * no entry for it. An item that has only left its bar for lack of room, as "is-overflowed", is not hidden.
 */
export function isHiddenByPage(item: JQuery): boolean {
  const parts = item.add(labelsOf(item));
  const away = parts.filter('.is-overflowed').removeClass('is-overflowed');
  const isHidden = parts.get().every((part) =>
    $(part)
      .parentsUntil('ul, [role="toolbar"]')
      .addBack()
      .get()
      // The two classes also count before the style sheet has come.
      .some((each) => $(each).is('.hidden, .is-hidden') || getComputedStyle(each).display === 'none'),
  );
  away.addClass('is-overflowed');
  return isHidden;
}
