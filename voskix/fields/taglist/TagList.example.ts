/*
 * Describes one demonstration of a tag list, whose records show the styles, links, close buttons,
 * a text for screen readers and a disabled tag.
 */
import { example } from '../../examples/Example';
import { TAG_LIST_DEFAULTS, type TagListSettings } from './TagList';

export default example({
  about: 'A set of tags. When one is dismissed, the focus goes to its neighbour.',
  control: 'taglist',
  defaults: TAG_LIST_DEFAULTS,
  // The contents are read as markup and so come from data.markup, while the screen reader text is
  // stripped of tags and comes from data.text.
  settings: (data): TagListSettings => ({
    tags: [
      { content: data.markup('Heat pump') },
      {
        content: data.markup('Contract 4711'),
        style: 'neutral',
        href: data.url('#TagList'),
        clickable: true,
      },
      { content: data.markup('Second visit'), style: 'secondary', dismissible: true },
      { content: data.markup('Gas leak'), style: 'error', audibleContent: data.text('Danger') },
      { content: data.markup('Part on order'), style: 'alert', dismissible: true },
      { content: data.markup('Signed'), style: 'good' },
      { content: data.markup('Under warranty'), style: 'info', href: '#', dismissible: true },
      { content: data.markup('Invoiced'), disabled: true, dismissible: true },
    ],
  }),
  events: 'beforetagremove aftertagremove',
  // The element stays empty, since tags in the markup would take the place of the records.
  draw: () => '<div class="tag-list"></div>',
});
