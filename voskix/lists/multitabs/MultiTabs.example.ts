/*
 * Shows the multitabs control with two sets in one container and dragging switched on. One helper
 * builds both sets from a map of tab names to texts.
 */
import { example } from '../../examples/Example';
import { MULTITABS_DEFAULTS } from './MultiTabs';

/**
 * The name serves as label, link target and panel id, so a name used in both sets would put the
 * same id on the page twice.
 */
const section = (tabs: Readonly<Record<string, string>>, className = ''): string => `
  <div class="multitabs-section ${className}">
    <div class="tab-container module-tabs">
      <ul class="tab-list">
        ${Object.keys(tabs)
          .map((name) => `<li class="tab"><a href="#side-${name}">${name}</a></li>`)
          .join('')}
      </ul>
    </div>
    <div class="tab-panel-container">
      ${Object.entries(tabs)
        .map(([name, text]) => `<div id="side-${name}" class="tab-panel"><p>${text}</p></div>`)
        .join('')}
    </div>
  </div>`;

export default example({
  about: 'Tab sets side by side. A tab can be dragged from one into another.',
  control: 'multitabs',
  defaults: MULTITABS_DEFAULTS,
  settings: { sortable: true },
  draw: () => `
    <div class="multitabs-container">
      ${section({ Order: 'Replace the seal of the circulation pump.', Material: 'One pump seal, two gaskets.' })}
      ${section({ Manual: 'Close both valves before you open the housing.' }, 'alternate')}
    </div>`,
});
