/*
 * Declares a demo of a module tab set, passed to `example`. One list of job titles yields both the
 * dismissible tabs and their panels, and a shared index ties each link to its panel.
 */
import { example } from '../../examples/Example';
import { TABS_DEFAULTS } from './Tabs';

/**
 * A title's position is its link: the third, at index 2, becomes the tab `#open-2` and the panel
 * `open-2`.
 */
const JOBS = [
  'Pump service',
  'Boiler check',
  'Leak in the cooling circuit, hall 2',
  'New valve',
  'Filter change',
  'Fan repair',
  'Meter reading',
  'Belt change',
];

export default example({
  about: 'The open records of an application as tabs of equal width. Those that do not fit move into a menu.',
  control: 'tabs',
  defaults: TABS_DEFAULTS,
  settings: {
    appMenuTrigger: true,
    appMenuTriggerTextAudible: true,
    addTabButton: true,
    moduleTabsTooltips: true,
  },
  events: 'activated aftertabadded close',
  open: (tabs) => tabs.buildPopupMenu(),
  draw: () => `
    <div class="tab-container module-tabs">
      <ul class="tab-list">
        ${JOBS.map((job, index) => `<li class="tab dismissible"><a href="#open-${index}">${job}</a></li>`).join('')}
      </ul>
    </div>
    <div class="tab-panel-container">
      ${JOBS.map((job, index) => `<div id="open-${index}" class="tab-panel"><p>${job}</p></div>`).join('')}
    </div>`,
});
