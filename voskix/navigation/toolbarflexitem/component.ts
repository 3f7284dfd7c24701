/*
 * Starts the control that a toolbar item works through, or hands its settings to the one already
 * there. The item's render calls it before the more menu steps, which look controls up on the
 * element.
 */
import { callPlugin } from '../../core/plugin';
import '../../fields/colorpicker/ColorPicker';
import '../../fields/searchfield/SearchField';
import '../../overlays/button/Button';
import '../../overlays/popupmenu/PopupMenu';
import '../hyperlink/Hyperlink';
import { suffixed } from '../toolbar/moreMenu';
import { TOOLBAR_COMPONENT_APIS } from './itemTypes';
import type { ToolbarFlexItem } from './ToolbarFlexItem';

/** Starts or updates the control that the item's type needs, with automation attributes derived from the toolbar's. */
export function startComponent(item: ToolbarFlexItem): void {
  const { settings, type } = item;
  const derived = suffixed(item, `${type}-${item.index}`);
  if (derived) {
    const given = [settings.componentSettings?.attributes ?? []].flat();
    // A given attribute takes the place of the derived one with its name.
    const attributes = derived.map((pair) => given.find(({ name }) => name === pair.name) ?? pair);
    settings.componentSettings = { ...settings.componentSettings, attributes };
  }
  const name = type && TOOLBAR_COMPONENT_APIS[type];
  if (!name) return;
  // Must be read before the call: destroy ends the recorded control, so one found here stays
  // unrecorded.
  const existed = !!item.componentAPI;
  callPlugin(item.element, name, settings.componentSettings);
  if (!existed) item.made.component = item.componentAPI;
}
