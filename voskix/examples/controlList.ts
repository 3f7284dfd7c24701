import $ from 'jquery';
import { chapters } from './catalogue';
import { field } from './settingsForm';

export const titleOf = (name: string): string => name.replace(/(?<=[a-z])(?=[A-Z])/g, ' ');

/** Whether the text has all the words, however it is spaced: "datepicker" finds "Date Picker". */
function hasWords(text: string, words: string): boolean {
  const letters = text.toLowerCase().replaceAll(' ', '');
  return words
    .toLowerCase()
    .split(' ')
    .every((word) => letters.includes(word));
}

function chapter(title: string, names: readonly string[]): JQuery {
  const links = names.map((name) => $('<li>').append($('<a>', { href: `#${name}`, text: titleOf(name) })));
  return $('<section>').append($('<h2>', { text: title }), $('<ul>').append(links));
}

/** Draws the links to all examples in their chapters, with a search above them. */
export function controlList(): JQuery {
  const sections = [...chapters].map(([title, names]) => chapter(title, names));
  const search = $('<input type="search">');
  const news = $('<p role="status">');
  const list = $('<div class="demo-chapters">').append(sections, news);
  search.on('input', () => {
    for (const link of list.find('li'))
      $(link).toggleClass('hidden', !hasWords($(link).text(), String(search.val())));
    for (const section of sections) section.toggleClass('hidden', !section.find('li:not(.hidden)').length);
    news.text(list.find('li:not(.hidden)').length ? '' : 'No control has this name.');
  });
  return $('<nav class="demo-controls expandable-area" aria-label="Controls">').append(
    $('<div class="expandable-pane">').append(field('Find a control', search), list),
  );
}

/** Marks the link of the example that is shown, and brings it into sight. */
export function markShown(controls: JQuery, name: string): void {
  const link = controls.find('a').removeAttr('aria-current').filter(`[href="#${name}"]`);
  link.attr('aria-current', 'page')[0]?.scrollIntoView({ block: 'nearest' });
}
