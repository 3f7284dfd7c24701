/*
 * Describes the tab set for the examples and draws its sample, which tests use as well. The markup
 * has a plain, a disabled, a dropdown and a closable tab, so each kind can be tried in one set.
 */
import { example } from '../../examples/Example';
import { TABS_DEFAULTS } from './Tabs';

export default example({
  about: 'Tabs, of which one shows its panel. Where they do not fit they scroll, and a menu lists them all.',
  control: 'tabs',
  defaults: TABS_DEFAULTS,
  choices: { countsPosition: ['top', 'bottom'] },
  settings: { addTabButton: true, sortable: true },
  events: 'beforeactivated activated afteractivated aftertabadded beforeclose close afterclose',
  // The more menu exists only where the tabs do not fit; without its button there is nothing to
  // open.
  open: (tabs) => tabs.hasMoreButton() && tabs.buildPopupMenu(),
  // Each address must match the id of a panel. Reports has only "#", since its entries own the
  // panels. Tests rely on these ids, labels and their order.
  draw: () => `
    <div class="tab-container">
      <ul class="tab-list">
        <li class="tab"><a href="#job-order">Order</a></li>
        <li class="tab"><a href="#job-material">Material</a></li>
        <li class="tab is-disabled"><a href="#job-costs">Costs</a></li>
        <li class="separator"></li>
        <li class="tab has-popupmenu">
          <a href="#">Reports</a>
          <ul class="popupmenu">
            <li><a href="#job-time">Time</a></li>
            <li><a href="#job-meters">Meters</a></li>
          </ul>
        </li>
        <li class="tab dismissible"><a href="#job-notes">Notes</a></li>
      </ul>
    </div>
    <div class="tab-panel-container">
      <div id="job-order" class="tab-panel"><p>Replace the seal of the circulation pump.</p></div>
      <div id="job-material" class="tab-panel"><p>One pump seal, two gaskets.</p></div>
      <div id="job-costs" class="tab-panel"><p>No costs yet.</p></div>
      <div id="job-time" class="tab-panel"><p>Travel 40 min, work 1 h 30 min.</p></div>
      <div id="job-meters" class="tab-panel"><p>Running hours: 12,480 h.</p></div>
      <div id="job-notes" class="tab-panel"><p>The key is at the gate.</p></div>
    </div>`,
});
