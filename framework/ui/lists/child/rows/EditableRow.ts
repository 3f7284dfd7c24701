import { EditableFilterActionCreator } from '../../../../actions/EditableFilterActionCreator';
import { RowLinks } from '../../../../common/constants';
import { signedUse } from '../../../../common/entities/lineQuantities';
import { IsFeatureEnabled } from '../../../../common/facts/features';
import { ParseUtils } from '../../../../common/utils/ParseUtils';
import { hintOfReturn, hintOfUse, readPartUse } from '../../../../common/validation/usedQuantity';
import { EditableFilterStore } from '../../../../stores/EditableFilterStore';
import { faultOfNumber } from '../../../kit/fields/textbox/textRules';
import { text } from '../../../kit/text';
import { cardOf, nameOfCard, rawCells } from '../../cards/cardOf';
import type { ChildRowProps } from '../../rowTypes';
import { hasCostRows, hasMeterRows } from '../listKind';
import { costMessage, isClosedCost, USED_QUANTITY } from './costRules';
import { lineIn, materialMessage, materialWarning, pickMessage, proposedQuantity } from './materialRules';
import { meterMessage, meterWarning } from './meterRules';
import { type RowInput, rowInputs, textRulesOf } from './rowInputs';

/**
 * A row of an editable list: its inputs, what is wrong with them, and their reports. It holds nothing itself. The entries
 * lie in `EditableFilterStore`, where they outlive a search that hides the row.
 */
export class EditableRow {
  readonly inputs: readonly RowInput[];
  readonly #props: ChildRowProps;
  readonly #key: string;
  readonly #isMaterial: boolean;

  constructor(props: ChildRowProps) {
    this.inputs = rowInputs(props);
    this.#props = props;
    this.#key = props.row.filterRow.PrimaryKey;
    this.#isMaterial = props.layout.RowLink === RowLinks.material;
  }

  /** Whether a meter is read here. */
  get isReading(): boolean {
    return hasMeterRows(this.#props.layout);
  }
  /** What stands in the input. */
  textOf(input: RowInput): string {
    return this.#typedInto(input) ?? input.initialText;
  }
  /** What keeps the input's value from being saved. */
  messageOf(input: RowInput): string | undefined {
    return this.#check(input, this.#typedInto(input));
  }
  /** What the technician should know of a value that can be saved. */
  warningOf(input: RowInput): string | undefined {
    const { layout, row } = this.#props;
    const typed = this.#typedInto(input);
    if (typed === undefined || this.messageOf(input)) return undefined;
    if (hasMeterRows(layout)) return meterWarning(layout, row, typed);
    // What goes back says so already.
    return this.#isMaterial && !hintOfReturn(readPartUse(layout, row.filterRow))
      ? materialWarning(layout, row, typed)
      : undefined;
  }
  /** Says what a save makes of the quantity: of a proposal as long as nobody has typed another one over it. */
  noteOf(input: RowInput): string | undefined {
    const { layout, row } = this.#props;
    const isProposal = this.#proposesQuantity && this.#typedInto(input) === undefined;
    if (isProposal && !this.messageOf(input))
      return text('Label_ProposedUse', 'Saving reports this as used. Enter 0 if it is not used yet.');
    return this.#isMaterial ? hintOfUse(readPartUse(layout, row.filterRow)) : undefined;
  }

  /**
   * Reports again what was typed before the app was ended: the row may be another one by now. An open line of material
   * reports the quantity that it proposes, so that using all that was planned takes no typing.
   */
  startEdit(): void {
    const { layout, row } = this.#props;
    const isClosed = hasCostRows(layout)
      ? isClosedCost(layout, row)
      : row.isEditAllowed === false && !this.inputs.length;
    if (isClosed) EditableFilterStore.refuseItem(this.#key);
    for (const input of this.inputs) {
      const typed = this.#typedInto(input);
      if (typed !== undefined) this.#report(input, typed);
    }
    const [input] = this.inputs;
    const isReported = this.#key in EditableFilterStore.getEditedItems();
    if (input && this.#proposesQuantity && !isReported) this.#report(input);
  }
  /**
   * Reports a typed value, also a wrong one: the row is then marked, and the list cannot be saved. What stands there as it
   * did before is no entry.
   */
  type(input: RowInput, text: string): void {
    this.#report(input, text === input.initialText ? undefined : text);
    const hasEntry = this.inputs.some((one) => this.#typedInto(one) !== undefined);
    if (!hasEntry && !this.#proposesQuantity) EditableFilterStore.deleteEditedItem(this.#key);
  }

  /** Whether a tap beside the inputs opens the form: only a part's can say that no more of it is needed. */
  get opensForm(): boolean {
    return !this.inputs.length || this.#isMaterial;
  }
  /** Leaves the row for its form. False: a number was typed here, which would overwrite what is entered there. 0 is none. */
  leave(): boolean {
    if (this.inputs.some((input) => this.#numberOf(input, this.#typedInto(input) ?? ''))) return false;
    EditableFilterStore.deleteEditedItem(this.#key);
    return true;
  }

  get #proposesQuantity(): boolean {
    const { layout, row } = this.#props;
    return this.#isMaterial && proposedQuantity(layout, row) > 0;
  }

  #typedInto({ columnName }: RowInput): string | undefined {
    return EditableFilterStore.getEditedItems()[this.#key]?.typedTexts[columnName];
  }

  #check(input: RowInput, typed: string | undefined): string | undefined {
    if (typed === undefined)
      return this.#isMaterial ? pickMessage(this.#props.row, input.initialText) : undefined;
    const ofList = this.#ruleOfList(input.columnName, typed);
    const ofNumber = faultOfNumber(typed, textRulesOf(input));
    // What is no quantity of material is compared with none: -5 is not more than was picked.
    return this.#isMaterial ? (ofNumber ?? ofList) : (ofList ?? ofNumber);
  }

  #ruleOfList(columnName: string, typed: string): string | undefined {
    const { layout, row, dialogGroups } = this.#props;
    if (this.#isMaterial) return materialMessage(layout, row, typed);
    if (hasMeterRows(layout)) return meterMessage(layout, row, typed);
    return hasCostRows(layout) ? costMessage(row, dialogGroups, columnName, typed) : undefined;
  }

  /** The number as the record's form would save it: null once it is emptied, and without a sign of its own. */
  #numberOf({ columnName }: RowInput, text: string): number | null {
    if (!text.trim()) return null;
    const amount = Math.abs(ParseUtils.parseFloat(text));
    return columnName === USED_QUANTITY ? signedUse(amount, lineIn(this.#props.row)) : amount;
  }

  #report(input: RowInput, typedText?: string): void {
    const { layout, row } = this.#props;
    // The mark comes first: whoever hears of the report asks for it.
    const isWrong = this.inputs.some((one) =>
      this.#check(one, one.columnName === input.columnName ? typedText : this.#typedInto(one)),
    );
    if (isWrong) EditableFilterStore.upsertLineInErrorList(this.#key);
    else EditableFilterStore.deleteItemInErrorList(this.#key);

    const text = typedText ?? input.initialText;
    const { lineStatus: _, ...line } = EditableFilterStore.getLineInfo(layout, row.filterRow) ?? {};
    EditableFilterActionCreator.onListItemChanged({
      ...line,
      ...(!IsFeatureEnabled('UseTkw402MiForMiscCost') && { miscCostStatus: undefined }),
      primaryKey: this.#key,
      name: nameOfCard(cardOf(this.#key, layout.ColumnList, rawCells(row.filterRow), this.#props)),
      row: row.filterRow,
      rowLink: layout.RowLink,
      editableColumn: input.columnName,
      reportValue: input.isNumber ? this.#numberOf(input, text) : text,
      typedText,
    });
  }
}
