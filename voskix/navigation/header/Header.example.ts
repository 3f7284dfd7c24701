/*
 * Describes the header for the example pages: its default and chosen settings, its markup, and the
 * steps that open and end it. `draw` gives a flex toolbar with a title, a button and a page
 * changer menu, on which a header can start; `open` then works on that header, and `end` takes it
 * down.
 */
import { controlOf } from '../../core/Control';
import { createIcon } from '../../core/icons';
import { example } from '../../examples/Example';
import { HEADER_DEFAULTS } from './Header';

/**
 * The keys become attribute values and the names become link texts. The page changer joins the
 * checked name and mode with a hyphen, so `theme-new` and `light` must form a valid theme id.
 */
const choices = (attribute: string, names: Record<string, string>): string =>
  Object.entries(names)
    .map(([value, name]) => `<li class="is-selectable"><a href="#" ${attribute}="${value}">${name}</a></li>`)
    .join('');

export default example({
  about: 'The bar at the top of a page. Its title follows the user into detail pages, and leads back.',
  control: 'header',
  defaults: HEADER_DEFAULTS,
  settings: { useBreadcrumb: true, useFlexToolbar: true },
  events: 'drillTop afterreset',
  // With Equipment at the top this makes four levels.
  open(header) {
    for (const title of ['Harbour plant', 'Pump hall 2', 'Circulation pump']) header.drilldown(title);
  },
  // The toolbar and the trail outlive their header.
  end(header, host) {
    // `reset` returns the header, so `destroy` can follow once the title is back at the top level.
    header.reset().destroy();
    controlOf(host.children('.flex-toolbar'), 'toolbarflex')?.destroy();
  },
  stays: ['.is-drilldown'],
  draw: () => `
    <header class="header">
      <div class="flex-toolbar">
        <div class="toolbar-section title"><h1>Equipment</h1></div>
        <div class="toolbar-section buttonset">
          <button type="button" class="btn-icon">${createIcon('refresh')}<span class="audible">Refresh</span></button>
        </div>
        <div class="toolbar-section more">
          <button type="button" class="btn-actions page-changer">
            ${createIcon('more')}<span class="audible">Look of the page</span>
          </button>
          <ul class="popupmenu">
            ${choices('data-theme-name', { 'theme-new': 'New', 'theme-classic': 'Classic' })}
            <li class="separator"></li>
            ${choices('data-theme-mode', { light: 'Light', dark: 'Dark', contrast: 'High contrast' })}
            <li class="separator"></li>
            <li><a href="#">Colour</a><ul class="popupmenu"><li class="personalization-colors"></li></ul></li>
          </ul>
        </div>
      </div>
    </header>`,
});
