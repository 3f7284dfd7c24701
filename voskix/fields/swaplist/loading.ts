// The list views, and the ids of their entries.
import type { AutomationAttributes } from '../../core/attributes';
import { controlOf } from '../../core/Control';
import '../../lists/listview/ListView';
import { ownList, withEnding } from '../listbuilder/entries';
import { pairNodes } from './datasets';
import { newId } from './newId';
import type { SwapList } from './SwapList';
import { LIST_NAMES, type ListName, type SwapEntry } from './settings';

/**
 * The number 0 is a valid id, while null and an empty string are not.
 */
const hasId = ({ id }: SwapEntry): boolean => typeof id === 'number' || (typeof id === 'string' && id !== '');

/** A search must not find the letters of a generated id. */
const searchableTextCallback = ({ id: _id, node: _node, ...fields }: SwapEntry): string =>
  Object.values(fields)
    .filter((value) => typeof value === 'string' || typeof value === 'number')
    .join(' ');

/**
 * Items in the markup serve only if the settings give no entries for this list. Otherwise the list
 * is drawn from the template, even when there is nothing to show yet.
 */
function load(swap: SwapList, name: ListName): void {
  const { settings } = swap;
  const container = swap.containerOf(name);
  const element = container.find('.listview').first();
  const dataset = settings[name] ?? [];
  const common = {
    dataset,
    selectable: 'multiple' as const,
    showCheckboxes: false,
    searchable: String(settings.searchable) === 'true' && container.find('.searchfield').length > 0,
    listFilterSettings: { searchableTextCallback },
  };
  if (!settings[name] && element.find('li').length) element.listview(common);
  else {
    controlOf(element, 'listview')?.destroy();
    // The ids are written into the page's own entries, and before the drawing, because the
    // template copies them to data-id, by which holds recognises an item that comes back.
    for (const entry of dataset) if (!hasId(entry)) entry.id = newId();
    element.listview({
      ...common,
      template: settings.template,
      forceToRenderOnEmptyDs: !dataset.length,
      attributesOverride: settings.attributesOverride,
      attributes: swap.getLvAutomationAttributes(settings[`${name}Class`]),
    });
  }
  const list = controlOf(element, 'listview');
  if (!list) return;
  ownList(swap, list);
  // The class is what keeps a list out of DROPPABLE in the dragging code. A new drawing can bring
  // a new ul without it, so it is set again each time.
  const markList = (): void =>
    swap.setClass(element.find('ul'), 'is-not-droppable', !settings.draggable[name]);
  markList();
  // A move or a search draws new items.
  swap.listen(element, 'rendered', () => {
    markList();
    // The records are fetched at each drawing, since initDataset replaces the array that was there
    // before.
    pairNodes(list, swap.getDataList(container));
    swap.makeDraggable();
  });
}

export function loadListview(this: SwapList): void {
  const { settings } = this;
  // A template without the id gets it in its first li: '<li class="a">' becomes '<li
  // data-id="{{id}}" class="a">'. This must come before the lists are loaded, as they are drawn
  // from it.
  if (!/data-id=["']?\{\{id\}\}/.test(settings.template))
    settings.template = settings.template.replace(/<li\b/, '<li data-id="{{id}}"');
  for (const name of LIST_NAMES) load(this, name);
}

export function getLvAutomationAttributes(this: SwapList, selector = ''): AutomationAttributes | undefined {
  // '.available' gives the ending -swaplist-available; an empty selector or a lone dot gives no
  // attributes.
  return selector.length > 1
    ? withEnding(this, this.settings.attributes, `-swaplist-${selector.slice(1)}`)
    : undefined;
}
