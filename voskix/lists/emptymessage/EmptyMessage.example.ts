/*
 * Describes an example in which a message with icon, title, info and a primary button is drawn.
 */
import { example } from '../../examples/Example';
import { EMPTYMESSAGE_DEFAULTS } from './EmptyMessage';

export default example({
  about: 'What a list or chart shows when it has no data.',
  control: 'emptymessage',
  defaults: EMPTYMESSAGE_DEFAULTS,
  choices: { height: [null, 'small'], color: ['graphite', 'azure', 'emerald', 'amber', 'ruby'] },
  settings: (data) => ({
    icon: 'icon-empty-no-data',
    title: data.text('No material reported'),
    info: data.text('Parts that you use on this job are listed here.'),
    button: { text: data.text('Add material'), isPrimary: true, click: () => {} },
  }),
  // The control adds its class and its parts itself, so an empty element is enough.
  draw: () => '<div></div>',
});
