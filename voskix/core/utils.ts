/*
 * Gathers helpers from many modules into one object and adds a few that need the page, the event
 * handlers of an element or a grid. Functions from elsewhere are handed on unchanged, so their
 * rules stand in their own modules. Loading it also puts `parseOptions` on jQuery itself.
 */
import $ from 'jquery';
import { waitForTransitionEnd } from './animation';
import { addAttributes, getAttribute, stringAttributes } from './attributes';
import { controlOf } from './Control';
import type { Target } from './elementOf';
import { handlersOf } from './handlers';
import {
  getContainerScrollDistance,
  getHiddenSize,
  getParentAvailableHeight,
  getSiblingsHeight,
  isInViewport,
} from './measure';
import { deepCopy, equals, extend, isPlainObject, mergeByPosition } from './objects';
import { mergeSettings, parseSettings } from './settings';
import { stringUtils } from './strings';
import { actualChar } from './typedCharacter';
import { uniqueId } from './uniqueId';

/** Reads options like `parseSettings`, but gives nothing where the attribute is missing. */
function parseOptions(element: Target, attribute = 'data-options'): Record<string, unknown> | undefined {
  // No element becomes an empty set, whose attribute is undefined, so it ends like a missing
  // attribute. An attribute that is there but empty still goes to `parseSettings`.
  return $(element ?? []).attr(attribute) === undefined ? undefined : parseSettings(element, attribute);
}
$.extend({ parseOptions });

/** Whether the element has a handler for that event outside the namespace. */
function isSubscribedTo(element: HTMLElement, _event: unknown, name: string, namespace: string): boolean {
  const handlers = handlersOf(element)?.[name] ?? [];
  // A handler may have several namespaces, joined by dots: with "grid.menu", neither "grid" nor
  // "menu" counts as outside. A handler without a namespace does count.
  return handlers.some((handler) => !handler.namespace.split('.').includes(namespace));
}

/**
 * Leaves a field alone that doesn't have the focus. Without `end`, the caret is placed at `start`
 * and nothing is selected.
 */
function safeSetSelection(element: HTMLInputElement, start: number, end = start): void {
  if (document.activeElement === element) element.setSelectionRange(start, end);
}

/** Switches the grids of a form to small rows, or back to the height that they had. */
function toggleCompactMode(form: Target): void {
  const isCompact = $(form ?? [])
    .toggleClass('form-layout-compact')
    .hasClass('form-layout-compact');
  for (const container of $(form ?? []).find('.datagrid-container')) {
    const grid = controlOf(container, 'datagrid');
    if (!grid?.rowHeight) continue;
    // Has to be read before the next line asks for small rows, or the way back would find the
    // small height instead of the earlier one. Where nothing was kept, the grid gets "large".
    if (isCompact) $(container).data('row-height', grid.settings.rowHeight);
    grid.rowHeight(isCompact ? 'extra-small' : ($(container).data('row-height') ?? 'large'));
  }
}

export const utils = {
  mergeSettings,
  parseSettings,
  parseOptions,
  extend,
  mergeByPosition,
  deepCopy,
  equals,
  isPlainObject,
  isString: (value: unknown): value is string => typeof value === 'string',
  isHTML: stringUtils.containsHTML,
  // Makes a new array, so callers may change it without touching the list; null and undefined give
  // an empty one.
  getArrayFromList: <T>(list: ArrayLike<T> | null | undefined): T[] => Array.from(list ?? []),
  actualChar,
  addAttributes,
  stringAttributes,
  getAttribute,
  uniqueId,
  getContainerScrollDistance,
  getHiddenSize,
  getSiblingsHeight,
  getParentAvailableHeight,
  isInViewport,
  isSubscribedTo,
  safeSetSelection,
  clearSelection: (): void => getSelection()?.removeAllRanges(),
  waitForTransitionEnd,
  toggleCompactMode,
  /** Does nothing, since browsers redraw icons by themselves; it is kept for callers. */
  fixSVGIcons: (_element?: Target): void => {},
};

declare global {
  interface JQueryStatic {
    parseOptions: typeof parseOptions;
  }
}
