/*
 * Sets up a demo of an area that starts closed, as its markup lacks `is-expanded`. The defaults
 * name no trigger, so its own header opens and closes it, and `open` calls the control directly.
 */
import { example } from '../../examples/Example';
import { EXPANDABLEAREA_DEFAULTS } from './ExpandableArea';

export default example({
  about: 'A part of the page that slides open under its trigger.',
  control: 'expandablearea',
  defaults: EXPANDABLEAREA_DEFAULTS,
  events: 'beforeexpand expand afterexpand collapse aftercollapse',
  stays: ['.is-expanded'],
  open: (area) => area.open(),
  draw: () => `
    <div class="expandable-area">
      <div class="expandable-header"><span class="title">Opening hours</span></div>
      <div class="expandable-pane">
        <p>Monday to Friday from 8 to 17. <a href="#ExpandableArea">Ask for another time</a></p>
      </div>
    </div>`,
});
