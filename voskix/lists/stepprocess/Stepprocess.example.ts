/*
 * Shows the stepprocess control with a list of four steps, two of them in a folder, beside their
 * panels. The steps come from one table that feeds both the list and the panels. The defaults are
 * handed on, and the removal warning is announced as expected.
 */
import { createIcon } from '../../core/icons';
import { example } from '../../examples/Example';
import { STEPPROCESS_DEFAULTS } from './Stepprocess';

/**
 * The keys end up in the panel ids and in the links, which ties a step to its panel; a new entry
 * also needs a step() call in the list below.
 */
const STEPS = {
  isolate: ['Isolate the pump', 'Close both valves and lock the main switch.'],
  seal: ['Change the seal', 'Clean the shaft before the new seal goes on.'],
  bearing: ['Check the bearing', 'Turn the shaft by hand and listen.'],
  run: ['Test run', 'Let the pump run for ten minutes and look for leaks.'],
} as const;

const step = (id: keyof typeof STEPS, classes = ''): string =>
  `<li class="js-step ${classes}"><a class="js-step-link" href="#step-${id}">${STEPS[id][0]}</a></li>`;
const panels = Object.entries(STEPS).map(
  ([id, [title, text]]) => `<div id="step-${id}" class="step-panel"><h2>${title}</h2><p>${text}</p></div>`,
);

export default example({
  about: 'A list of steps beside their panels, with a previous and a next button.',
  control: 'stepprocess',
  defaults: STEPPROCESS_DEFAULTS,
  events: 'selected',
  warns: '"Stepprocess" is deprecated',
  // Goes from "Isolate the pump" into the "Repair" folder, to "Change the seal". The folder has
  // "#" for a link and no panel of its own.
  open: (process) => process.goToNextStep(),
  draw: () => `
    <div>
      <nav class="sidebar" aria-label="Steps">
        <ul id="step-list">
          ${step('isolate', 'is-selected')}
          <li class="js-step">
            <a class="js-step-link" href="#">Repair${createIcon({ icon: 'caret-down', classes: 'icon-tree' })}</a>
            <ul class="js-step-folder">${step('seal')}${step('bearing')}</ul>
          </li>
          ${step('run')}
        </ul>
      </nav>
      <div class="main">
        <button type="button" class="btn-icon js-toggle-sidebar" aria-label="Steps">${createIcon('menu')}</button>
        ${panels.join('')}
        <div class="step-buttons">
          <button type="button" class="btn-secondary js-step-link-prev">Previous</button>
          <button type="button" class="btn-primary js-step-link-next">Next</button>
        </div>
      </div>
    </div>`,
});
