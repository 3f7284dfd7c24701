import { MaterialActionCreator } from 'tavrin-common/actions/MaterialActionCreator';
import { WarehouseType } from 'tavrin-common/common/constants';
import { askedIn } from 'tavrin-common/common/dispatch/visits';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import type { EntityMap, EntityRecord } from 'tavrin-common/common/records/uploads';
import { UserLocalStorage } from 'tavrin-common/common/storage/UserLocalStorage';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { environment } from 'tavrin-common/core/environment';
import { zelk } from 'tavrin-common/core/zelk';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { MaterialStore } from 'tavrin-common/stores/MaterialStore';
import { flushChanges } from 'tavrin-common/ui/kit/fields/useDelayedChange';
import { listen, ScreenModel } from 'tavrin-common/ui/kit/follow';
import { ToastActionCreator } from 'tavrin-common/ui/kit/notices/ToastActionCreator';
import { text } from 'tavrin-common/ui/kit/text';
import { ask, tell } from '../base/dialogs/ask';
import { validateFromWarehouseInput } from '../rules/fromWarehouse';
import { missingFields } from '../rules/missingFields';
import type { LineType } from './materialTexts';
import { fieldsRequired, validateQty } from './quantityRules';
import { followNetwork, selectOfferedTab } from './warehouses/warehouses';

const TOAST_MS = 5000;
const DOUBLE_TAP_MS = 500;
const toast = (message: string): void => ToastActionCreator.displayToast(message, TOAST_MS);
const confirm = async (message: string): Promise<boolean> =>
  (await ask({ message, yes: text('Flag_Yes', 'Yes'), no: text('Flag_No', 'No') })) === true;

const readAddress = async (): Promise<boolean> => (await MaterialActionCreator.getMaterialAddress()).ok;

/** How much of a row's item, of that warehouse, lies in the cart. */
const inCart = (row: EntityRecord): number =>
  MaterialStore.cartMaterials
    .map(({ ServiceLine }) => ServiceLine ?? {})
    .filter(
      ({ ProductID, WarehouseID }) =>
        ProductID === row.Product_ProductID && WarehouseID === row.ProductWarehouse_WarehouseID,
    )
    .reduce((sum, { Qty }) => sum + (Number(Qty) || 0), 0);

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
  readonly isSearching: boolean;
  /** An addition waits for the delivery address. Another one would take its place in the form. */
  readonly isReadingAddress: boolean;
  readonly pageSize: number;
  readonly cartPageSize: number;
  /** The line type of the addition whose details are asked for. */
  readonly detailsFor?: LineType;
}

/** The search for material, and the cart that becomes the job's material lines. */
export class MaterialModel extends ScreenModel {
  state: MaterialState = {
    view: 'search',
    isCartPreviewOpen: false,
    isSearching: false,
    isReadingAddress: false,
    pageSize: 10,
    cartPageSize: 10,
  };
  /** The store takes no search while the empty line, from which those of the cart are made, is on its way. */
  #template: Promise<unknown> = Promise.resolve();
  /** Whether the delivery address was read. An order may have none. */
  #hasReadAddress: Promise<boolean> = Promise.resolve(false);
  #saving: Promise<void> | undefined;
  #lastAdded: { readonly row: EntityRecord; readonly until: number } | undefined;

  constructor(
    readonly assignmentId: string,
    readonly filterGroupId: string,
    readonly onSaved: () => void = () => undefined,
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
    const onNetwork = (): void => followNetwork(zelk.isServerUsable());
    onNetwork();
    void MaterialActionCreator.getMainWarehouse(FacilityID);
    this.#hasReadAddress = readAddress();
    void MaterialActionCreator.getWarehouseIdentifierList();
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
      MaterialStore.clearCartContent();
    };
  }

  // The search. One that is asked for while another runs is dropped.

  async search(searchBarValue: string): Promise<void> {
    if (this.state.isSearching) return;
    MaterialStore.resetPageNumberAndTabIndex();
    if (!searchBarValue) return;
    MaterialStore.choose({ searchBarValue });
    selectOfferedTab();
    await this.#fetch();
  }
  /** Shows another page of the selected tab; the other tabs keep theirs. */
  async showPage(page: number): Promise<void> {
    if (this.state.isSearching) return;
    MaterialStore.choose({ pageNumber: MaterialStore.pageNumber.with(MaterialStore.selectedTabIndex, page) });
    await this.#fetch();
  }
  async setPageSize(pageSize: number): Promise<void> {
    if (this.state.isSearching) return;
    this.#set({ pageSize });
    // A page of another size holds other rows, in every tab.
    MaterialStore.choose({ pageNumber: MaterialStore.pageNumber.map(() => 1) });
    await this.#fetch();
  }
  async #fetch(): Promise<void> {
    const isStillThere = askedIn('record');
    this.#set({ isSearching: true });
    await this.#template;
    if (!isStillThere()) return; // the store holds what is searched for another job by now
    await MaterialActionCreator.fetchMaterials(
      MaterialStore.searchBarValue,
      MaterialStore.pageNumber,
      this.state.pageSize,
    );
    this.#set({ isSearching: false });
  }

  // Into the cart

  async add({ row, quantity, unitCode, lineType }: Addition): Promise<void> {
    const isSecondTap = row === this.#lastAdded?.row && environment.now() < this.#lastAdded.until;
    if (isSecondTap || this.state.isReadingAddress) return;
    this.#lastAdded = { row, until: environment.now() + DOUBLE_TAP_MS };
    const { error, warning } = validateQty(quantity, row.ProductWarehouse_StockQuantity, inCart(row));
    if (error) return tell(error);
    if (warning && !(await confirm(warning))) return;
    MaterialStore.choose({
      currentRowData: { ...row, qtyValue: quantity, unitCode, lineTypeValue: lineType },
    });
    const isNonStock = MaterialStore.selectedTabIndex === WarehouseType.NonStockItem;
    if (lineType !== 10 || (isNonStock && IsFeatureEnabled('DisplayEditRelatedColumnsNonStockMaterial')))
      await this.#askForDetails(lineType);
    else this.#addToCart();
  }
  /** Opens the details form, which begins with the delivery address. One that was not read is asked for again. */
  async #askForDetails(lineType: LineType): Promise<void> {
    const isStillThere = askedIn('record');
    this.#set({ isReadingAddress: true });
    if (!(await this.#hasReadAddress)) this.#hasReadAddress = readAddress();
    const hasReadAddress = await this.#hasReadAddress;
    this.#set({ isReadingAddress: false });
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
    this.#addToCart(entities);
    this.closeDetails();
  }
  closeDetails(): void {
    flushChanges();
    this.#set({ detailsFor: undefined });
    DetailStore.clearDeltaEntityValueMap();
  }
  #addToCart(entities?: EntityMap): void {
    const row = MaterialStore.currentRowData;
    const product =
      row.ProductDescription_ProductName ||
      row.ProductDescription_ProductDescription ||
      row.Product_ProductNo;
    const quantity = entities?.ServiceLine?.Qty ?? row.qtyValue; // the details form may have another one
    MaterialActionCreator.addMaterialToCart(entities);
    toast(
      text('MessageBox_MaterialAddedToCart', 'You have added {0} to your cart', `${quantity} ${product}`),
    );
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
    const faults = MaterialStore.cartMaterials.flatMap(
      ({ ServiceLine }) => validateQty(ServiceLine?.Qty).error ?? [],
    );
    if (faults[0]) return tell(faults[0]);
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
    this.onSaved();
  }
  /** Whether the screen may be left; with entries in the cart the technician is asked. */
  async mayLeave(): Promise<boolean> {
    return !MaterialStore.cartMaterials.length || confirm(text('MessageBox_UnsavedChangesConfirmation'));
  }

  #set(changes: Partial<MaterialState>): void {
    this.state = { ...this.state, ...changes };
    this.changed();
  }
}

/** What keeps the line of the details form out of the cart, if anything. */
function faultOfDetails(entities: EntityMap): string | undefined {
  const missing = missingFields('add-material');
  const [fieldError] = DetailStore.getFieldErrors();
  return (
    fieldError?.errorMessage ||
    validateFromWarehouseInput(entities) ||
    (missing && fieldsRequired(missing)) ||
    (entities.ServiceLine && validateQty(entities.ServiceLine.Qty).error)
  );
}
