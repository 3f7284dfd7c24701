import { MaterialActionCreator } from 'tavrin-common/actions/MaterialActionCreator';
import { MaterialAPI } from 'tavrin-common/api/MaterialAPI';
import { LotControlType, WarehouseType } from 'tavrin-common/common/constants';
import { askedIn } from 'tavrin-common/common/dispatch/visits';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import type { EntityMap, EntityRecord } from 'tavrin-common/common/records/uploads';
import { UserLocalStorage } from 'tavrin-common/common/storage/UserLocalStorage';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { isOrdered } from 'tavrin-common/common/validation/awaitedMaterial';
import { environment } from 'tavrin-common/core/environment';
import { zelk } from 'tavrin-common/core/zelk';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { MaterialStore } from 'tavrin-common/stores/MaterialStore';
import { flushChanges } from 'tavrin-common/ui/kit/fields/useDelayedChange';
import { listen, ScreenModel } from 'tavrin-common/ui/kit/follow';
import { ToastActionCreator } from 'tavrin-common/ui/kit/notices/ToastActionCreator';
import { text } from 'tavrin-common/ui/kit/text';
import { refreshStock } from '../base/basedata/vanStock';
import { ask, tell } from '../base/dialogs/ask';
import { askToDiscard } from '../base/dialogs/discard';
import { yesOrNo } from '../base/dialogs/yesOrNo';
import { validateFromWarehouseInput } from '../rules/fromWarehouse';
import { fieldsRequired, missingFields } from '../rules/missingFields';
import { textOf } from '../rules/RecordCheck';
import { readRecordCheck } from '../rules/readRecordCheck';
import { type LineType, quantityText, shown } from './materialTexts';
import { validateQty } from './quantityRules';
import { followNetwork, selectOfferedTab } from './warehouses/warehouses';

const TOAST_MS = 5000;
const DOUBLE_TAP_MS = 500;
const toast = (message: string): void => ToastActionCreator.displayToast(message, TOAST_MS);
const confirm = async (message: string): Promise<boolean> => (await ask({ message, ...yesOrNo() })) === true;

const readAddress = async (): Promise<boolean> => (await MaterialActionCreator.getMaterialAddress()).ok;

const lineOf = ({ ServiceLine }: EntityMap): EntityRecord => ServiceLine ?? {};
const keyOf = (entry: EntityMap): string => shown(lineOf(entry).PrimaryKey);

/** Lines that are the same in these take from the same stock. */
const STOCK = ['LineType', 'ProductID', 'WarehouseID', 'SerialNumber'] as const;

/** What stands against an entry's quantity, beside what lies before it in the cart of the same stock. */
function checkEntry(entry: EntityMap): ReturnType<typeof validateQty> {
  const line = lineOf(entry);
  const cart = MaterialStore.cartMaterials;
  const place = cart.indexOf(entry);
  const before = cart
    .slice(0, place < 0 ? undefined : place)
    .map(lineOf)
    .filter((other) => STOCK.every((column) => shown(other[column]) === shown(line[column])))
    .reduce((sum, { Qty }) => sum + (Number(Qty) || 0), 0);
  const isOfPieces = Number(entry.Product?.LotControl) === LotControlType.lotControl2;
  const isOnePiece = isOfPieces && Boolean(line.SerialNumber) && !isOrdered(line);
  return validateQty(line.Qty, entry.ProductWarehouse?.StockQuantity, before, isOnePiece);
}

/** The warehouse that the form proposes for a stocked item that was found in none, and is to be taken from stock. */
function proposedWarehouse({ Product_InventoryAccounting }: EntityRecord): EntityRecord | undefined {
  const isInNone = MaterialStore.selectedTabIndex === WarehouseType.ItemMaster;
  if (!isInNone || String(Product_InventoryAccounting) === '0') return undefined;
  const { WarehouseID, WarehouseLocationID } = UserLocalStorage.crmUser.get() ?? {};
  return {
    ProductWarehouse_WarehouseID: WarehouseID,
    ProductWarehouse_WarehouseLocationID: WarehouseLocationID,
    // The form looks up what the van has of it. Without an answer there is none.
    ProductWarehouse_StockQuantity: WarehouseID ? null : undefined,
  };
}

/** A row of the results, with what the technician has chosen for it. */
export interface Addition {
  readonly row: EntityRecord;
  readonly quantity: unknown;
  readonly unitCode: string;
  readonly lineType: LineType;
}
/** Search text, results, tab, pages, ticks and the cart itself are in `MaterialStore`. */
export interface MaterialState {
  readonly view: 'search' | 'cart';
  readonly isCartPreviewOpen: boolean;
  /** An addition waits for the empty line or the delivery address. Another one would take its place in the form. */
  readonly isAdding: boolean;
  readonly pageSize: number;
  readonly cartPageSize: number;
  /** The line type of the addition whose details are asked for. */
  readonly detailsFor?: LineType;
  /** The key of the entry whose quantity the last save has refused. */
  readonly refusedEntry?: string;
}

/** The search for material, and the cart that becomes the job's material lines. */
export class MaterialModel extends ScreenModel {
  state: MaterialState = {
    view: 'search',
    isCartPreviewOpen: false,
    isAdding: false,
    pageSize: 10,
    cartPageSize: 10,
  };
  /** The empty line, from which those of the cart are made. */
  #template: Promise<unknown> = Promise.resolve();
  /** Whether the delivery address was read. An order may have none. */
  #hasReadAddress: Promise<boolean> = Promise.resolve(false);
  #saving: Promise<void> | undefined;
  /** Entries, by key and quantity, that are ordered although there is less in stock. */
  readonly #accepted = new Set<string>();
  #lastAdded: { readonly row: EntityRecord; readonly until: number } | undefined;

  constructor(
    readonly assignmentId: string,
    readonly filterGroupId: string,
    readonly onSaved: (atHand: readonly string[]) => void = () => undefined,
  ) {
    super();
  }

  override start(): () => void {
    const { RefWarehouseID = '', FacilityID = '' } = UserLocalStorage.crmUser.get() ?? {};
    MaterialStore.setServiceAssignmentId(this.assignmentId);
    MaterialStore.setFilterGroupId(this.filterGroupId);
    if (StringUtils.isGUID(RefWarehouseID))
      MaterialStore.choose({
        warehouseIDs: { ...MaterialStore.warehouseIDs, referenceWarehouseID: RefWarehouseID },
      });
    // A silent server forgets no choice: what is out of reach only hides until it answers.
    const onNetwork = (): void => followNetwork(zelk.isOnline());
    onNetwork();
    void MaterialActionCreator.getMainWarehouse(FacilityID);
    this.#hasReadAddress = readAddress();
    void MaterialActionCreator.getWarehouseIdentifierList();
    void refreshStock();
    this.#template = MaterialActionCreator.fetchServiceLineEntity();

    const { online, offline, silent, answersAgain } = zelk.events.network;
    const ends = [
      MaterialStore.subscribe(selectOfferedTab),
      listen(zelk.eventEmitter, {
        [online]: onNetwork,
        [offline]: onNetwork,
        [silent]: onNetwork,
        [answersAgain]: onNetwork,
      }),
      listen(MaterialStore, {
        SHOW_CART: (isShown) => this.#set({ view: isShown ? 'cart' : 'search', isCartPreviewOpen: false }),
        SHOW_CART_PREVIEW: (isCartPreviewOpen) => this.#set({ isCartPreviewOpen }),
      }),
    ];
    return () => {
      for (const end of ends) end();
      MaterialStore.clearMaterialStore();
      MaterialStore.closeCart();
    };
  }

  // The search

  async search(searchBarValue: string): Promise<void> {
    MaterialStore.resetPageNumberAndTabIndex();
    if (!searchBarValue) return;
    MaterialStore.choose({ searchBarValue });
    selectOfferedTab();
    await this.#fetch();
  }
  /** Searches in the selected kind of warehouse what was searched in the others. */
  searchSelected = (): Promise<void> => this.#fetch([MaterialStore.selectedTabIndex]);
  /** Shows another page of the selected tab; the other tabs keep theirs. */
  async showPage(page: number): Promise<void> {
    const { selectedTabIndex, pageNumber } = MaterialStore;
    await this.#fetch([selectedTabIndex], pageNumber.with(selectedTabIndex, page));
  }
  async setPageSize(pageSize: number): Promise<void> {
    this.#set({ pageSize });
    // A page of another size holds other rows, in every tab.
    await this.#fetch(
      undefined,
      MaterialStore.pageNumber.map(() => 1),
    );
  }
  async #fetch(types?: readonly WarehouseType[], pages?: readonly number[]): Promise<void> {
    await MaterialActionCreator.fetchMaterials(
      MaterialStore.searchBarValue,
      pages,
      this.state.pageSize,
      types,
    );
  }

  // Into the cart

  async add({ row, quantity, unitCode, lineType }: Addition): Promise<void> {
    const isSecondTap = row === this.#lastAdded?.row && environment.now() < this.#lastAdded.until;
    if (isSecondTap || this.state.isAdding) return;
    this.#lastAdded = { row, until: environment.now() + DOUBLE_TAP_MS };
    const { error } = validateQty(quantity);
    if (error) return tell(`${shown(row.Product_ProductNo)}: ${error}`);
    const isStillThere = askedIn('record');
    const { selectedTabIndex: warehouseType } = MaterialStore;
    const van = lineType === 10 ? proposedWarehouse(row) : undefined;
    this.#set({ isAdding: true });
    await this.#template;
    if (!isStillThere()) return;
    this.#set({ isAdding: false });
    const choices = { qtyValue: quantity, unitCode, lineTypeValue: lineType, warehouseType };
    MaterialStore.choose({ currentRowData: { ...row, ...van, ...choices } });
    const isNonStock = warehouseType === WarehouseType.NonStockItem;
    const hasMoreToSay = isNonStock && IsFeatureEnabled('DisplayEditRelatedColumnsNonStockMaterial');
    if (lineType !== 10 || van || hasMoreToSay) await this.#askForDetails(lineType);
    else await this.#addToCart();
  }
  /** Opens the details form, which begins with the delivery address. One that was not read is asked for again. */
  async #askForDetails(lineType: LineType): Promise<void> {
    const isStillThere = askedIn('record');
    this.#set({ isAdding: true });
    if (!(await this.#hasReadAddress)) this.#hasReadAddress = readAddress();
    const hasReadAddress = await this.#hasReadAddress;
    this.#set({ isAdding: false });
    if (!hasReadAddress && zelk.isOnline())
      await tell(
        text('MessageBox_AddressNotRead', 'The delivery address could not be read. Check it in the form.'),
      );
    if (isStillThere()) this.#set({ detailsFor: lineType });
  }
  /** Adds the current row with what the details form holds. A form with a fault stays open. */
  async addWithDetails(): Promise<void> {
    flushChanges();
    const entities = DetailStore.getCurrentEntities(true);
    const fault = faultOfDetails(entities);
    if (fault) return tell(fault);
    if (await this.#addToCart(entities)) this.closeDetails();
  }
  closeDetails(): void {
    flushChanges();
    this.#set({ detailsFor: undefined });
    DetailStore.clearDeltaEntityValueMap();
  }
  /** Every entry comes in here. Gives false when it was refused, or declined since there is less in stock. */
  async #addToCart(entities?: EntityMap): Promise<boolean> {
    const entry = MaterialAPI.addMaterialToCart(entities);
    if (!(await this.#isAllowed(entry))) return false;
    MaterialActionCreator.putIntoCart(entry);
    const { Qty, ProductName, ProductDescription, ProductNo } = lineOf(entry);
    toast(
      text(
        'MessageBox_MaterialAddedToCart',
        'You have added {0} to your cart',
        `${quantityText(Qty)} ${ProductName || ProductDescription || ProductNo}`,
      ),
    );
    return true;
  }
  /** Whether the quantity can be right. Less in stock is asked about, once for each quantity. */
  async #isAllowed(entry: EntityMap): Promise<boolean> {
    const { error, warning } = checkEntry(entry);
    if (error) await tell(`${lineOf(entry).ProductNo}: ${error}`);
    if (error) return false;
    const wanted = `${keyOf(entry)} ${lineOf(entry).Qty}`;
    if (!warning || this.#accepted.has(wanted)) return true;
    const isAccepted = await confirm(`${lineOf(entry).ProductNo}: ${warning}`);
    if (isAccepted) this.#accepted.add(wanted);
    return isAccepted;
  }

  // The cart

  /** The entries of the cart's page that is shown. */
  get cartPage(): readonly EntityMap[] {
    const first = (MaterialStore.cartPageNumber - 1) * this.state.cartPageSize;
    return MaterialStore.cartMaterials.slice(first, first + this.state.cartPageSize);
  }
  setCartPageSize(cartPageSize: number): void {
    MaterialStore.choose({ cartPageNumber: 1 });
    this.#set({ cartPageSize });
  }
  /** Removes an entry. A page that is left empty gives way to the one before. */
  remove(serviceLineId: string): void {
    MaterialActionCreator.removeMaterialInCart(serviceLineId);
    if (!this.cartPage.length)
      MaterialStore.choose({ cartPageNumber: Math.max(1, MaterialStore.cartPageNumber - 1) });
  }
  /** Writes the cart's lines, and only then says so. After a failure the cart stays. */
  save(): Promise<void> {
    // A second tap ends with the first, so the outcome is said once.
    this.#saving ??= this.#save().finally(() => {
      this.#saving = undefined;
    });
    return this.#saving;
  }
  async #save(): Promise<void> {
    flushChanges();
    this.#set({ refusedEntry: undefined });
    for (const entry of MaterialStore.cartMaterials)
      if (!(await this.#isAllowed(entry))) return this.#showEntry(entry);
    const atHand = MaterialStore.cartMaterials.filter((entry) => !isOrdered(lineOf(entry))).map(keyOf);
    const outcome = await MaterialActionCreator.saveMaterialLines();
    if (!outcome.ok)
      return tell(
        text('Label_ErrorEncountered', 'Error encountered on creating material'),
        outcome.error.message,
      );
    MaterialStore.choose({ cartPageNumber: 1 });
    toast(
      text(
        'Label_LineItemHaveBeenAdded',
        '{0} line item have been added to your Current Inventory',
        outcome.result,
      ),
    );
    this.onSaved(atHand);
  }
  /** Opens the cart where this entry's quantity can be corrected. */
  #showEntry(entry: EntityMap): void {
    const place = MaterialStore.cartMaterials.indexOf(entry);
    MaterialStore.choose({ cartPageNumber: Math.floor(place / this.state.cartPageSize) + 1 });
    MaterialActionCreator.showCart(true);
    this.#set({ refusedEntry: keyOf(entry) });
  }
  /** Whether the screen may be left. The technician is asked before the cart is emptied for that. */
  async mayLeave(): Promise<boolean> {
    if (!MaterialStore.cartMaterials.length) return true;
    const isGivenUp = await askToDiscard(
      text('MessageBox_CartNotAdded', 'What is in your cart is not added yet. Discard it?'),
      text('MessageBox_CartWayOn', 'To add it, open your cart.'),
    );
    if (isGivenUp) MaterialStore.clearCartContent();
    return isGivenUp;
  }
  /** What the details form is filled in for: the same part of the same warehouse for this job. */
  get purposeOfDetails(): string {
    const { Product_ProductID, ProductWarehouse_WarehouseID } = MaterialStore.currentRowData;
    return [this.assignmentId, Product_ProductID, ProductWarehouse_WarehouseID, this.state.detailsFor].join();
  }

  #set(changes: Partial<MaterialState>): void {
    this.state = { ...this.state, ...changes };
    this.changed();
  }
}

/** What keeps the line of the details form out of the cart, if anything. */
function faultOfDetails(entities: EntityMap): string | undefined {
  const missing = missingFields('add-material');
  const { error } = validateQty(entities.ServiceLine?.Qty);
  return (
    DetailStore.getFieldErrorText() ||
    (missing && fieldsRequired(missing)) ||
    validateFromWarehouseInput(entities) ||
    (entities.ServiceLine &&
      error &&
      textOf({ kind: 'error', text: error, columns: ['ServiceLine.Qty'] }, readRecordCheck()))
  );
}
