// Tells the page what was pressed on a leaf, by mouse, finger or key.
import $ from 'jquery';
import { raise } from '../../core/raise';
import type { Hierarchy } from './Hierarchy';
import { recordOf } from './records';
import type { LeafRecord } from './settings';

export type PressType =
  'selected' | 'collapse' | 'expand' | 'back' | 'forward' | 'actions' | 'action' | 'rightClick' | 'add';

/** What "selected" carries. */
export interface Selection {
  id?: string;
  data: LeafRecord;
  /** The `data` of the action that was chosen in the menu. */
  actionReference: unknown;
  targetInfo?: { target: HTMLElement; pageX?: number; pageY?: number };
  eventType?: PressType;
  isForwardEvent: boolean;
  isBackEvent: boolean;
  isAddEvent: boolean;
  isExpandEvent: boolean;
  isCollapseEvent: boolean;
  isSelectedEvent: boolean;
  isActionsEvent: boolean;
  isActionEvent: boolean;
  /** Whether the page has yet to load the leaf's children. */
  allowLazyLoad: boolean;
}

const SECONDARY_BUTTON = 2;
const PRESSED = '.leaf, .back button';
const BY_ICON: Readonly<Record<string, PressType>> = {
  'caret-up': 'collapse',
  'caret-down': 'expand',
  'caret-right': 'forward',
};

function typeOf(control: JQuery, leaf: JQuery): PressType {
  if (control.is('.btn-back')) return 'back';
  if (control.is('.btn-actions')) return 'actions';
  if (control.is('.popupmenu a')) return 'action';
  const type = BY_ICON[control.filter('button').getIconName() ?? ''] ?? 'selected';
  return type === 'collapse' && leaf.hasClass('ancestor') ? 'back' : type;
}

function selectionOf(self: Hierarchy, data: LeafRecord, type: PressType): Selection {
  return {
    data,
    actionReference: null,
    isForwardEvent: self.isForwardEvent(type),
    isBackEvent: self.isBackEvent(type),
    isAddEvent: self.isAddEvent(type),
    isExpandEvent: self.isExpandEvent(type),
    isCollapseEvent: self.isCollapseEvent(type),
    isSelectedEvent: self.isSelectedEvent(type),
    isActionsEvent: self.isActionsEvent(type),
    isActionEvent: self.isActionEvent(type),
    allowLazyLoad: self.allowLazyLoad(data, type),
  };
}

function markSelected(leaf: JQuery): void {
  $('.leaf.is-selected').removeClass('is-selected');
  leaf.addClass('is-selected');
}

export function selectLeaf(this: Hierarchy, id: string): void {
  const leaf = this.leafOf(id);
  markSelected(leaf);
  raise(leaf, 'selected', selectionOf(this, recordOf(leaf), 'selected'));
}

function report(self: Hierarchy, pressed: HTMLElement, { button, pageX, pageY }: Partial<MouseEvent>): void {
  const leaf = $(pressed).closest(PRESSED);
  const control = $(pressed).closest('button, a');
  if (control.is('.popupmenu [data-disabled="true"] > a')) return;
  markSelected(leaf);
  const data = recordOf(leaf);
  const kind = typeOf(control, leaf);
  if (kind === 'actions') self.buildActionsMenu(data, leaf);
  const eventType = button === SECONDARY_BUTTON ? 'rightClick' : kind;
  self.announced = { leaf, eventType };
  const reference = eventType === 'action' ? control.attr('data-action-reference') : undefined;
  raise(leaf, 'selected', {
    ...selectionOf(self, data, eventType),
    // Cleaning drops an id that is also a property of the document, such as "title".
    id: leaf.attr('id') ?? data.id,
    actionReference: reference ? JSON.parse(reference) : null,
    targetInfo: { target: control[0] ?? pressed, pageX, pageY },
    eventType,
  } satisfies Selection);
}

function toggle(self: Hierarchy, event: unknown, leaf: JQuery): void {
  const { announced } = self;
  self.announced = undefined;
  if (self.isStackedLayout()) return;
  self.settings.newData = [];
  const record = recordOf(leaf);
  // A page that adds the children as soon as it hears "expand" has made the record expanded before the click.
  const opens = !record.isExpanded || (announced?.leaf.is(leaf) && announced.eventType === 'expand');
  self[opens ? 'expand' : 'collapse'](event, record, {
    branch: leaf.closest('li'),
    leaf,
    button: leaf.find('.btn'),
  });
}

/** A key that is about to activate something is reported like the release of the mouse. */
function hearKey(self: Hierarchy, event: KeyboardEvent): void {
  const { target, key } = event;
  if (event.repeat || (key !== 'Enter' && key !== ' ') || !(target instanceof HTMLElement)) return;
  if (!target.matches(`${PRESSED}, .leaf button, .leaf .popupmenu a`)) return;
  const isLeaf = target.matches('.leaf');
  if (isLeaf && key === ' ') event.preventDefault();
  const [toggleButton] = isLeaf && key === 'Enter' ? $(target).find('.btn:not(.btn-hidden)') : [];
  report(self, toggleButton ?? target, {});
}

export function bindPresses(self: Hierarchy): void {
  self.on('click', '.leaf .btn', (event) => toggle(self, event, $(event.currentTarget).closest('.leaf')));
  self.on('keypress', '.leaf', (event) => {
    const leaf = $(event.currentTarget).has('.btn');
    if (leaf.is(event.target) && (event.key === 'Enter' || event.which === 13)) toggle(self, event, leaf);
  });
  self.on('dblclick', '.leaf', (event) => {
    event.stopImmediatePropagation();
    self.raise('dblclick', { event, data: recordOf($(event.currentTarget)) });
  });
  self.on('mouseup', PRESSED, (event) => {
    event.stopImmediatePropagation();
    report(self, event.target, event as Partial<MouseEvent>);
  });

  // Heard on the way down: the menu must be filled before its button opens it.
  const [host] = self.element;
  const hear = (event: KeyboardEvent): void => hearKey(self, event);
  host?.addEventListener('keydown', hear, true);
  self.undo(() => host?.removeEventListener('keydown', hear, true));
}
