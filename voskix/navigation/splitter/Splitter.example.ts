/*
 * Shows the splitter between two panes of text, sized on the first pane, with a button to fold it
 * and without saving the position, so that each visit starts alike.
 */
import $ from 'jquery';
import { example } from '../../examples/Example';
import { SPLITTER_DEFAULTS } from './Splitter';

const pane = (title: string, text: string): string => `
  <section class="ui-section" tabindex="0" aria-label="${title}">
    <div class="ui-section-content"><h2>${title}</h2><p>${text}</p></div>
  </section>`;

export default example({
  about: 'A bar between two panes that moves their split.',
  control: 'splitter',
  defaults: SPLITTER_DEFAULTS,
  choices: { axis: ['x', 'y'], side: ['left', 'right'], resize: ['immediate', 'end'] },
  events: 'split',
  settings: { side: 'right' as const, save: false, collapseButton: true },
  // `extent` is the parent's width, or its height for the axis `y`, so the bar starts in the
  // middle either way.
  open: (splitter) => splitter.splitTo(splitter.extent / 2),
  draw: () =>
    $(`<div>
      ${pane('Job', 'Replace the shaft seal of pump 4.')}
      <div class="splitter host"></div>
      ${pane('History', 'The bearing was changed in March.')}
    </div>`).height(280),
});
