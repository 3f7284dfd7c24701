/*
 * Describes one demonstration of a tag. The drawn span already holds a content element, so the tag
 * is made on that span and not put around it.
 */
import { example } from '../../examples/Example';
import { TAG_DEFAULTS } from './Tag';
import { tagStyles } from './tagElement';

export default example({
  about: 'A small labelled chip: a text or a link, which may be clicked or dismissed.',
  control: 'tag',
  defaults: TAG_DEFAULTS,
  choices: { style: tagStyles },
  // No content is given here, because the tag reads it from the text in the markup.
  settings: (data) => ({
    href: data.url('#Tag'),
    audibleContent: data.text('Job'),
    dismissible: true,
    style: 'info' as const,
  }),
  draw: () =>
    '<p><span class="tag host" data-options="{content: \'\'}"><span class="tag-content">Under warranty</span></span></p>',
  stays: ['.audible', '.tag-content', '.info', '.is-dismissible'],
});
