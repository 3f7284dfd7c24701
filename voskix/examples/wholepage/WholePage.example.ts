/*
 * Puts several controls on one page and ties them together, as an example with the application
 * menu as its main control. `draw` gives the markup with an empty tree and empty cards, `create`
 * makes the menu and lets `startPage` start and fill the rest, and `end` undoes both. A choice in
 * the tree filters the jobs, these go to the cards, and the toolbar's heading shows their number
 * or how many are selected. The menu's host is one part of the page, so the other parts are found
 * through its parent.
 */
import { controlOf } from '../../core/Control';
import { createIcon } from '../../core/icons';
import '../../lists/tabs/Tabs';
import '../../lists/tree/Tree';
import { APPLICATIONMENU_DEFAULTS, ApplicationMenu } from '../../navigation/applicationmenu/ApplicationMenu';
import '../../navigation/cards/Cards';
import '../../navigation/header/Header';
import { sampleLinks } from '../../navigation/sampleLinks';
import { example } from '../Example';
import { JOB_CARDS, JOBS, SITES } from './office';
import '../../navigation/pageFrame.example.css';
import './WholePage.css';

const button = (icon: string, label: string): string =>
  `<button type="button" class="btn">${createIcon(icon)}<span>${label}</span></button>`;
const more = (item: string): string => `
  <div class="toolbar-section more">
    <button type="button" class="btn-actions">${createIcon('more')}<span class="audible">More actions</span></button>
    <ul class="popupmenu"><li><a href="#">${item}</a></li></ul>
  </div>`;

/** Starts all controls of the page, and ties them together: the tree chooses the jobs, the toolbar counts them. */
function startPage(page: JQuery): void {
  // The panels lie outside the element with the tabs, so they must be named here.
  page
    .find('.module-tabs')
    .tabs({ appMenuTrigger: true, appMenuTriggerTextAudible: true, containerElement: '.office-panels' });
  page.find('.header').header({ useFlexToolbar: true });
  // The page has a second toolbar inside the header. This selector takes the one above the cards,
  // whose `h2` shows the count.
  const toolbar = page.find('.office-jobs > .flex-toolbar').toolbarflex();
  const cards = page.find('.cards');
  const count = (text: string): void => void toolbar.find('h2').text(text);
  // Compares by the start of the site, so a node also covers those below it: "harbour" finds the
  // jobs of "harbour-pumps" and "harbour-boilers", three of the six. The empty text finds all.
  const showJobs = (site = ''): void => {
    const dataset = JOBS.filter((job) => job.site.startsWith(site));
    cards.cards({ selectable: 'multiple', template: JOB_CARDS, dataset });
    count(`Jobs (${dataset.length})`);
  };
  // Fills the cards without waiting for a choice in the tree.
  showJobs();
  // Once nothing is selected, the heading goes back to the number of cards on the page, which is
  // that of the site chosen last. The `.office` namespace lets `end` take off these listeners and
  // no others.
  cards.on('selected.office deselected.office', (_event, { selectedRows }: { selectedRows: unknown[] }) =>
    count(selectedRows.length ? `${selectedRows.length} selected` : `Jobs (${cards.children().length})`),
  );
  // The node's id without its prefix is the site: "sites-harbour" gives "harbour", and "sites"
  // gives the empty text, thus all jobs.
  page
    .find('.tree')
    .tree({ dataset: SITES, expandTarget: 'icon' })
    .on('selected.office', (_event, { data }: { data: { id: string } }) =>
      showJobs(data.id.replace(/^sites-?/, '')),
    );
}

export default example({
  about:
    'The dispatch page of a service office: tabs, application menu, header, tree, toolbar and cards together.',
  control: 'applicationmenu',
  defaults: APPLICATIONMENU_DEFAULTS,
  settings: { dismissOnClickMobile: true, breakpoint: 'desktop' },
  events: 'applicationmenuopen applicationmenuclose',
  // Returns the menu alone, so settings changed later reach the menu and not the other controls.
  create(host, settings) {
    const menu = new ApplicationMenu(host, settings);
    startPage(host.parent());
    return menu;
  },
  // Opens the menu by its trigger, as a user would. A menu that is open already is left alone,
  // since a further click might close it.
  open: (menu, host) => menu.isOpen() || host.parent().find('.application-menu-trigger > a')[0]?.click(),
  // The listeners go first, so that nothing the tree or the cards report while they end can fill
  // the cards or the heading again. The parent is looked up before the menu is destroyed, and the
  // page comes last, with what is left on it.
  end(menu, host) {
    const page = host.parent();
    page.find('.cards, .tree').off('.office');
    controlOf(page.find('.module-tabs'), 'tabs')?.destroy();
    menu.destroy();
    page.destroy();
  },
  stays: ['.is-open'],
  // The `href` of each tab must match the id of a panel below. The classes are what `startPage`
  // searches for, so a change here needs one there.
  draw: () => `
    <div class="page-frame office">
      <div class="tab-container module-tabs">
        <ul class="tab-list">
          <li class="tab"><a href="#office-dispatch">Dispatch</a></li>
          <li class="tab dismissible"><a href="#office-order">Order 4711</a></li>
          <li class="tab dismissible"><a href="#office-stock">Van stock</a></li>
        </ul>
      </div>
      <nav id="application-menu" class="application-menu host" aria-label="Main menu">
        <div class="accordion">${sampleLinks()}</div>
      </nav>
      <div class="page-container scrollable-y office-panels">
        <div id="office-dispatch" class="tab-panel">
          <div class="header">
            <div class="flex-toolbar">
              <div class="toolbar-section title"><h1>Depot North, today</h1></div>
              <div class="toolbar-section buttonset">
                <button type="button" class="btn-icon">${createIcon('refresh')}<span class="audible">Refresh</span></button>
              </div>
              ${more('Print the day')}
            </div>
          </div>
          <div class="office-content">
            <section class="card">
              <div class="card-header"><h2 class="card-title">Sites</h2></div>
              <div class="card-content padding-x-8 padding-y-8"><ul class="tree" aria-label="Sites"></ul></div>
            </section>
            <section class="office-jobs">
              <div class="flex-toolbar">
                <div class="toolbar-section title"><h2>Jobs</h2></div>
                <div class="toolbar-section buttonset">
                  ${button('add', 'New job')}${button('calendar', 'Reschedule')}${button('cart', 'Order parts')}
                </div>
                ${more('Export the list')}
              </div>
              <div class="cards" aria-label="Jobs"></div>
            </section>
          </div>
        </div>
        <div id="office-order" class="tab-panel"><p>Replace the seal of the circulation pump in hall 2.</p></div>
        <div id="office-stock" class="tab-panel"><p>Two pump seals and six gaskets are in van NV 204.</p></div>
      </div>
    </div>`,
});
