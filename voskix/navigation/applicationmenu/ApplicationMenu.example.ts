/*
 * Describes the application menu for the examples and draws a page around it. The nav is the host
 * and holds a switcher, a search field, the sample links and a footer; its trigger sits outside,
 * in the header of the page beside it. The browser tests draw the same markup, so a changed name,
 * class or order can break them.
 */
import { createIcon } from '../../core/icons';
import { example } from '../../examples/Example';
import { sampleLinks } from '../sampleLinks';
import { APPLICATIONMENU_DEFAULTS } from './ApplicationMenu';
import '../pageFrame.example.css';

export default example({
  about: 'The side navigation of a page, with a search, a switcher and a footer.',
  control: 'applicationmenu',
  defaults: APPLICATIONMENU_DEFAULTS,
  settings: { filterable: true, dismissOnClickMobile: true },
  events: 'applicationmenuopen applicationmenuclose',
  stays: ['.is-open', '.searchfield-wrapper'],
  // Opens by a direct call, as the trigger lies outside the host.
  open: (menu) => menu.openMenu(false, true),
  // The switcher panel has an accordion of its own, so the nav holds two; the one with the sample
  // links is its direct child.
  draw: () => `
    <div class="page-frame">
      <nav id="application-menu" class="application-menu host" aria-label="Main menu">
        <div class="application-menu-header">
          <button type="button" class="application-menu-switcher-trigger">
            <span>Depot North</span>${createIcon('caret-down')}
          </button>
          <div class="expandable-area application-menu-switcher-panel">
            <div class="expandable-pane"><div class="content"><div class="accordion">
              <div class="accordion-header"><a href="#"><span>Depot South</span></a></div>
              <div class="accordion-header"><a href="#"><span>Harbour plant</span></a></div>
            </div></div></div>
          </div>
        </div>
        <div class="searchfield-wrapper">
          <input class="searchfield" aria-label="Search the menu" placeholder="Search the menu">
        </div>
        <div class="accordion">${sampleLinks()}</div>
        <div class="application-menu-footer application-menu-toolbar">
          <button type="button" class="btn-icon" aria-label="Sign out">${createIcon('logout')}</button>
        </div>
      </nav>
      <div class="page-container">
        <div class="header">
          <button type="button" class="btn-icon application-menu-trigger">${createIcon('menu')}</button>
          <h2 class="title">Agenda</h2>
        </div>
        <p>Four jobs are planned for today.</p>
      </div>
    </div>`,
});
