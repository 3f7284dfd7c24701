/*
 * Turns the flat row of an assignment into the cards of the left panel. panelCards walks the
 * fields once: the first title column of a kind opens a card through emptyCard, and the fields
 * after it become detail lines until the next kind begins. So the order of the fields decides
 * which card gets them. KINDS holds the columns that head, identify and locate each card, and the
 * list of heading columns is derived from it.
 */
import { jobNumber } from 'tavrin-common/common/entities/jobNumber';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { MapUtils } from 'tavrin-common/common/lists/MapUtils';
import type { LayoutAndContent } from 'tavrin-common/common/records/lists';
import type { ColumnName } from 'tavrin-common/common/records/tables';
import { LeftPanelSelectMode } from '../assignment/LeftPanelStore';
import { type Codes, fieldText, joined, panelFields, rawText } from './panelFields';

/** One of an assignment's four cards: order, customer, contact or equipment. */
export interface PanelCard {
  readonly selectMode: LeftPanelSelectMode;
  readonly icon: string;
  readonly title: string;
  readonly subtitle: string;
  /**
   * Null for a kind without an address table, such as the contact, or when the list has no row.
   */
  readonly mapAddress: string | null;
  readonly details: { readonly order: number; readonly text: string }[];
  /**
   * Not readonly, as it is set while the card is being filled. If several phone fields have a
   * text, the last one stays.
   */
  contactNumber?: string;
}

interface CardKind {
  readonly selectMode: LeftPanelSelectMode;
  readonly icon: string;
  /** The column with the key of the card's record. Without a key there is no card. */
  readonly key: ColumnName;
  /** The card begins at the first of these columns. */
  readonly title: readonly [ColumnName, ...ColumnName[]];
  /**
   * Builds the title from the texts of its columns; without it they go through joined.
   */
  readonly nameOf?: (texts: readonly string[]) => string;
  readonly subtitle?: ColumnName;
  /** The table of the row's address columns. */
  readonly address?: string;
}

/**
 * Cards appear in the order of the row's fields, not in this order. The first title column must
 * differ between kinds, since a card's beginning is recognised by it alone.
 */
const KINDS: readonly CardKind[] = [
  {
    selectMode: LeftPanelSelectMode.serviceAssignment,
    icon: '#icon-service',
    key: 'ServiceAssignment.ServiceAssignmentID',
    title: [
      'ServiceOrderHead.OrderNumber',
      'ServiceAssignment.ServiceAssignmentNumber',
      'ServiceAssignmentElement.ElementNumber',
    ],
    nameOf: (numbers) => jobNumber(numbers),
    address: 'ServiceOrderHeadAddress',
  },
  {
    selectMode: LeftPanelSelectMode.customer,
    icon: '#icon-group-selection',
    key: 'ServiceOrderHead.AccountID',
    title: ['Account.AccountNumber'],
    subtitle: 'Account.Name1',
    address: 'Account',
  },
  {
    selectMode: LeftPanelSelectMode.contact,
    icon: '#icon-contacts',
    key: 'ServiceOrderHead.ContactID',
    title: ['Contact.ContactIdentifier'],
  },
  {
    selectMode: LeftPanelSelectMode.equipment,
    icon: '#icon-tools',
    key: 'ServiceAssignment.EquipmentID',
    title: ['Product.ProductNo', 'ServiceAssignment.EquipmentSerialNumber'],
    address: 'EquipmentLocation',
  },
];
/**
 * Columns already shown in a heading, so that they are not repeated as details: the assignment,
 * element and serial numbers and Account.Name1. First title columns are absent because they open a
 * card instead.
 */
const IN_HEADINGS: readonly string[] = KINDS.flatMap(({ title, subtitle = [] }) =>
  title.slice(1).concat(subtitle),
);
/**
 * The name must match from the dot to the end: 'Account.Phone' does, 'Account.MobilePhone' does
 * not.
 */
const PHONE = /\.(ContactNumber|Phone)$/;

/** Work on a plant site may have no customer. */
const lacksCustomer = (list: LayoutAndContent): boolean =>
  (IsFeatureEnabled('DispatchPositionBasedServicesInVokl') ||
    IsFeatureEnabled('DispatchEquipmentBasedServicesInVokl')) &&
  !rawText(list, 'Account.AccountNumber') &&
  !rawText(list, 'Account.Name1');

function emptyCard(kind: CardKind, list: LayoutAndContent, countries: Codes): PanelCard {
  const { selectMode, icon, title, nameOf = joined, subtitle, address } = kind;
  const row = list.Content?.FilterRow[0];
  // Title and subtitle are read from the row at once, so their other columns may stand anywhere in
  // it.
  return {
    selectMode,
    icon,
    title: nameOf(title.map((column) => rawText(list, column))),
    subtitle: subtitle ? rawText(list, subtitle) : '',
    mapAddress:
      address && row ? MapUtils.setMapAddressFilterList(address, list.Layout, row, countries) : null,
    details: [],
  };
}

/** Cuts an assignment's row into its cards: each field belongs to the card that has begun before it. */
export function panelCards(list: LayoutAndContent, codes: Codes | undefined, countries: Codes): PanelCard[] {
  // With the customer's kind taken out, its title column opens nothing, and fields after it go to
  // the card before. A kind that stays but has no key drops its fields instead.
  const kinds = KINDS.filter(
    ({ selectMode }) => selectMode !== LeftPanelSelectMode.customer || !lacksCustomer(list),
  );
  // An undefined entry stands for a card whose record is missing. It must be pushed, or the
  // contact's phone would end up on the customer's card.
  const cards: (PanelCard | undefined)[] = [];
  for (const field of panelFields(list)) {
    const kind = kinds.find(({ title }) => title[0] === field.ColumnName);
    // The card that was open before this field; undefined before the first card and after one
    // without a record.
    const card = cards.at(-1);
    if (kind) cards.push(rawText(list, kind.key) ? emptyCard(kind, list, countries) : undefined);
    else if (card && !IN_HEADINGS.includes(field.ColumnName)) {
      const text = fieldText(field, codes);
      // A field without text leaves no line. A phone number is both listed here and kept for the
      // call link.
      if (text) card.details.push({ order: field.ColumnOrder, text });
      if (text && PHONE.test(field.ColumnName)) card.contactNumber = text;
    }
  }
  return cards.filter((card) => card !== undefined);
}
