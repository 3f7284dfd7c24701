/*
 * Describes the editor for the examples: its defaults, the choices for one setting, sample
 * settings and content, and the events to show. `draw` gives the markup on which the control is
 * built, and `open` then runs a command on the finished editor.
 */
import { example } from '../examples/Example';
import { EDITOR_DEFAULTS } from './Editor';

export default example({
  about: 'A field for formatted text, with a toolbar, links, images and a view of its HTML.',
  control: 'editor',
  defaults: EDITOR_DEFAULTS,
  choices: { paragraphSeparator: ['p', 'br', 'div'] },
  settings: (data) => ({
    placeholder: data.text('What was found, and what was done'),
    excludeButtons: { editor: [] },
    anchor: {
      url: data.text('https://manuals.example/cp-40'),
      class: data.text('hyperlink'),
      showIsClickable: true,
    },
  }),
  events: 'change beforepaste afterpaste aftersourcemode afterpreviewmode',
  // The label must come before the editor, and the field must be its direct parent, because
  // `build` looks for them just there.
  draw: () => `
    <div class="field">
      <span class="label">Service report</span>
      <div class="editor host">
        <h3>Circulation pump</h3>
        <p>The bearing was <b>worn</b> and the seal leaked. See the <a class="hyperlink" href="https://manuals.example/cp-40">manual</a>.</p>
        <ul><li>Replaced the pump</li><li>Bled the system</li></ul>
        <blockquote>The pressure held at 1.8 bar for thirty minutes.</blockquote>
      </div>
    </div>`,
  open: (editor) => editor.execAction('anchor'),
  stays: ['[contenteditable]'],
});
