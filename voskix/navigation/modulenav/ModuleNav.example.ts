/*
 * Shows the module navigation inside a small page frame. The markup holds the parts that the
 * control looks up by class: the switcher, the search, the links, the settings button with its
 * menu, and the detail view. It starts as a strip of icons with the search and pinned sections on,
 * and `open` turns it into the panel.
 */
import { createIcon } from '../../core/icons';
import { example } from '../../examples/Example';
import { sampleLinks } from '../sampleLinks';
import { MODULE_NAV_DISPLAY_MODES } from './displayModes';
import { MODULE_NAV_DEFAULTS } from './ModuleNav';
import '../pageFrame.example.css';

export default example({
  about: 'The side navigation of a module: a strip of icons, or a panel with roles, a search and settings.',
  control: 'modulenav',
  defaults: MODULE_NAV_DEFAULTS,
  choices: { displayMode: MODULE_NAV_DISPLAY_MODES },
  settings: { displayMode: 'collapsed', filterable: true, pinSections: true },
  // Goes through an update with new settings, so the navigation is built again in the panel mode.
  open: (nav) => nav.updated({ displayMode: 'expanded' }),
  stays: [
    ...['.mode-expanded', '.pinned-optional', '.module-nav-search', '.module-nav-search-container'],
    '.module-nav-section',
  ],
  // The detail view lies outside the accordion but inside the host, where it is looked for; the
  // page content shares the container whose classes tell the mode.
  draw: () => `
    <div class="page-frame"><div class="module-nav-container">
      <nav class="module-nav host" aria-label="Field service">
        <div class="module-nav-bar"><div class="accordion">
          <div class="accordion-section module-nav-header">
            <div class="accordion-header module-nav-switcher" data-options="{
              moduleButtonText: 'Field service',
              roles: [{value: 'tech', text: 'Technician', icon: 'tools'}, {value: 'lead', text: 'Team lead', icon: 'contacts'}]
            }"></div>
          </div>
          <div class="accordion-section">
            <div class="accordion-header searchfield-wrapper">
              <input class="searchfield" aria-label="Search the menu" placeholder="Search the menu">
            </div>
          </div>
          <div class="accordion-section module-nav-main">${sampleLinks()}</div>
          <div class="accordion-section module-nav-footer">
            <div class="accordion-header module-nav-settings-btn">
              ${createIcon('settings')}
              <a href="#" role="button" class="module-nav-settings"><span>Settings</span></a>
              <ul class="popupmenu"><li><a href="#">Language</a></li><li><a href="#">Offline data</a></li></ul>
            </div>
          </div>
        </div></div>
        <div class="module-nav-detail"><p>Next: boiler service at 10:30.</p></div>
      </nav>
      <div class="page-container"><p>Four jobs are planned for today.</p></div>
    </div></div>`,
});
