/*
 * Offers a sample hyperlink within a sentence, drawn as a paragraph of fixed markup.
 */
import { example } from '../../examples/Example';
import './Hyperlink';

export default example({
  about: 'A link that leads nowhere while it is disabled.',
  control: 'hyperlink',
  draw: () =>
    '<p>Before you start, read the <a class="hyperlink host" href="#Hyperlink">safety notes</a>.</p>',
});
