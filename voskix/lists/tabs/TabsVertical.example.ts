/*
 * Declares a demo of a vertical tab set in which two tabs have panels in the markup and the third
 * has none. Selecting that third tab makes activation turn to `source` for the content.
 */
import { example } from '../../examples/Example';
import { TABS_DEFAULTS } from './Tabs';

export default example({
  about:
    'Tabs beside their panels, which move above them on a phone. The history is loaded when it is chosen.',
  control: 'verticaltabs',
  defaults: TABS_DEFAULTS,
  settings: (data) => ({
    verticalResponsive: true,
    tabCounts: true,
    // Responds at once with fixed markup, so the demo needs no server.
    source: (respond) => respond(data.markup('<p>Last service on <b>4 March</b>.</p>')),
  }),
  events: 'activated complete requestend',
  stays: ['#pump-history'],
  // `#pump-history` has no panel at first, so `activate` calls the source instead of swapping
  // panels.
  open: (tabs) => tabs.select('#pump-history'),
  draw: () => `
    <div class="tab-container vertical">
      <ul class="tab-list">
        <li class="tab"><a href="#pump-parts"><span class="count">14 </span>Parts</a></li>
        <li class="tab"><a href="#pump-documents"><span class="count">3 </span>Documents</a></li>
        <li class="tab"><a href="#pump-history"><span class="count">1 </span>History</a></li>
      </ul>
    </div>
    <div class="tab-panel-container">
      <div id="pump-parts" class="tab-panel"><p>Housing, impeller, shaft and eleven more.</p></div>
      <div id="pump-documents" class="tab-panel"><p>Manual, wiring plan and warranty.</p></div>
    </div>`,
});
