import $ from 'jquery';
import { Control, control, controlOf } from '../../core/Control';
import { isRTL } from '../../core/direction';
import type { Given } from '../../core/settings';
import { rememberPlace } from '../../overlays/places';
import '../../page/breakpoints';
import { resizeButtonset } from './buttonset';
import * as content from './content';
import * as expansion from './expansion';
import { bindSelection, markSelectable, reselect, type SelectedCard, select } from './selection';
import { CARD, CARDS_DEFAULTS, type CardsSettings, part } from './settings';
import { renderTemplate, withMarkupOptions } from './template';
import './Cards.css';

export { CARDS_DEFAULTS, type CardsSettings } from './settings';

const REFIT_MS = 300;

/** One card with its header, pane and buttons, or a container whose cards can be selected. */
@control('cards', CARDS_DEFAULTS, { plugin: false })
export class Cards extends Control<CardsSettings> {
  id = '';
  cardHeader = $();
  expandableCardHeader: JQuery | undefined;
  cardContentPane = $();
  buttonAction = $();
  /** The element, where its cards can be selected. */
  cards: JQuery | undefined;
  selectedRows: SelectedCard[] = [];
  /** What screen readers know as the pane's button. */
  expander = $();
  /** Whether the pane is open or opening. One that slides shut still has "is-expanded". */
  isOpen = false;
  /** What had the focus when the detail view opened. */
  detailOpener: HTMLElement | undefined;

  select = select;
  renderTemplate = renderTemplate;
  resizeButtonset = resizeButtonset;
  open = expansion.open;
  close = expansion.close;
  addBackButton = content.addBackButton;
  showCardDetail = content.showCardDetail;
  hideCardDetail = content.hideCardDetail;

  setup(): this {
    const { element, settings } = this;
    this.id = element.attr('id') || freeId(`expandable-card-${$(CARD).index(element)}`, this.uid);
    this.setAttr(element, { id: this.id });
    this.cardHeader = element.children(part('header'));
    this.cardContentPane = element.children(part('pane'));
    this.buttonAction = this.cardHeader.children('.btn-actions');
    this.cards = settings.selectable ? element : undefined;
    if (!settings.expandableHeader) return this;
    this.expandableCardHeader = this.cardHeader;
    this.setClass(element, 'expandable-card');
    this.setClass(this.cardHeader, 'expandable-card-header');
    return this;
  }
  override build(): this {
    // The template comes first: the header and the pane may be in it.
    this.renderTemplate();
    this.setup();
    if (this.settings.selectable) markSelectable(this);
    this.markParts();
    expansion.buildPane(this);
    this.dress();
    if (isRTL()) this.removeInfoIconTooltip();
    this.resizeButtonset();
    return this;
  }
  override handleEvents(): this {
    if (this.expandableCardHeader) expansion.bindHeader(this, this.expandableCardHeader);
    if (this.settings.selectable) bindSelection(this);
    content.bindContent(this);
    const refit = this.debounced(REFIT_MS, () => this.resizeButtonset());
    this.listen(document.body, 'resize.card', () => {
      if (isRTL()) this.removeInfoIconTooltip();
      refit();
    });
    return this;
  }

  isDisabled(): boolean {
    return this.element.hasClass('is-disabled');
  }
  toggleExpanded(): void {
    if (this.isOpen) this.close();
    else this.open();
  }
  /** Takes the tooltip of the header's info icon off the screen. */
  removeInfoIconTooltip(): void {
    for (const icon of this.cardHeader.find('.icon-info')) controlOf(icon, 'tooltip')?.hide();
  }

  /** Cards that are selected stay so, unless others take their place. */
  override updated(given?: Given<CardsSettings>): this {
    const cards = this.element.find(CARD);
    const { dataset } = this.settings;
    const places = this.selectedRows.map(({ elem }) => cards.index(elem));
    super.updated(given);
    if (this.settings.dataset === dataset) reselect(this, places);
    return this;
  }
  override teardown(): this {
    expansion.endSlide(this);
    super.teardown();
    this.expandableCardHeader = this.detailOpener = undefined;
    this.cardContentPane = this.expander = $();
    this.selectedRows = [];
    return this;
  }

  private markParts(): void {
    const { element, settings } = this;
    if (!settings.expandableHeader) this.mark(this.cardHeader, 'header');
    this.mark(element, 'widget');
    this.mark(element.find(CARD).find(part('content')), 'widget-content');
    if (settings.selectable) return;
    this.mark(this.expandableCardHeader, 'expander');
    this.mark(this.buttonAction, 'action');
    this.mark(this.cardContentPane, 'content');
  }
  private dress(): void {
    const { element, cardHeader, settings } = this;
    const { bordered, noHeader, noShadow, contentPaddingX: x, contentPaddingY: y } = settings;
    const classes = {
      bordered: bordered === true,
      'border-less': bordered === false,
      'no-header': noHeader,
      'no-shadow': noShadow,
      'show-buttons': cardHeader.find(part('header-section')).is('.custom-action'),
    };
    for (const [name, isOn] of Object.entries(classes)) if (isOn) this.setClass(element, name);
    if (settings.verticalButtonAction) this.setClass(this.buttonAction, 'vertical');
    if (x !== null) this.setClass(element.find(part('content')), `padding-x-${x}`);
    if (y !== null) this.setClass(element.find(part('content')), `padding-y-${y}`);
    for (const header of noHeader ? cardHeader : []) {
      this.undo(rememberPlace(header));
      header.remove();
    }
  }
}

/** All containers without an id have the same position, -1. */
const freeId = (id: string, ending: string): string => (document.getElementById(id) ? `${id}-${ending}` : id);

$.fn.extend({
  /** The attributes of the set's first element hold for all its elements. */
  cards(this: JQuery, given?: Given<CardsSettings>) {
    const settings = withMarkupOptions(this.first(), given);
    return this.each((_index, element) => {
      const existing = controlOf(element, 'cards');
      if (existing) existing.take(settings);
      else new Cards(element, settings);
    });
  },
});
