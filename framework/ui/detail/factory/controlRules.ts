/*
 * Chooses the type of control that edits a field. Small tests on the column name, the layout type,
 * the user-defined data and the loaded record are joined by `all` into an ordered list of rules.
 * `controlTypeOf` takes the first rule that fits and otherwise keeps the type from the layout.
 * Features and the record arrive with the facts and are not looked up here.
 */
import { FeatureConstants, TableIDs } from '../../../common/constants';
import { isNumberType } from '../../../common/dialogs/isNumberType';
import { columnValue } from '../../../common/entities/entityMaps';
import { ControlUtils } from '../../../common/lists/ControlUtils';
import { MAIL, PHONES } from '../../controls/contactDetails';
import type { ControlRule, FieldFacts } from '../formTypes';

type Test = ControlRule['fits'];

/** The address of a line is typed in, not chosen. */
const MANUAL_ADDRESS = 6;
/** Result types up to this one are typed in: 1 as a number, 0 and 2 as text. Higher ones are chosen from a list. */
const LAST_TYPED_RESULT = 2;
/**
 * Its rule has to stand before the one for `LAST_TYPED_RESULT`: 1 is also within that range and
 * would get a text box.
 */
const NUMERIC_RESULT = 1;

const all =
  (...tests: Test[]): Test =>
  (facts) =>
    tests.every((test) => test(facts));
/**
 * The dot makes the whole column name count: "Account.Address" ends with ".Address", but
 * "Account.MailAddress" does not.
 */
const endsWith =
  (...columns: string[]): Test =>
  ({ field }) =>
    columns.some((column) => field.columnName.endsWith(`.${column}`));
const laidOutAs =
  (...types: string[]): Test =>
  ({ field }) =>
    types.includes(field.fieldType);
/**
 * Only the presence of a value counts, so an empty object such as `Switch: {}` fits too.
 */
const hasData =
  (key: string): Test =>
  ({ field }) =>
    Boolean(field.userDefinedData?.[key]);

const isTextOrCombo = laidOutAs('ComboBox', 'SingleLineTextBox');
const isSwitch = all(isTextOrCombo, hasData('Switch'));
const picksFromTable = all(isTextOrCombo, hasData('Col'), hasData('Tbl'));
/**
 * The table id is compared in capitals because it may come in lower case. A result type that is
 * not known counts as 0 in the rules below and leads to a text box.
 */
const isInspectionResult = all(
  picksFromTable,
  ({ mainTableId, entities }) =>
    mainTableId.toUpperCase() === TableIDs.ServiceAssignmentElementValue &&
    Boolean(entities.ServiceAssignmentElementValue),
);
const isOnlineBrowse = laidOutAs('OnlineFilterBrowseControl');

const holdsNumber: Test = ({ field }) => isNumberType(field.dbType);
const isPriceOrigin: Test = ({ field, hasFeature }) =>
  field.columnName === 'ServiceLine.PriceOrigin' ||
  (field.columnName === 'ServiceMiscCostLine.PriceOrigin' && hasFeature(FeatureConstants.MiscCostReporting));
/**
 * `Number` lets the text "6" match as well as the number; a missing source becomes NaN or 0 and
 * does not fit.
 */
const hasManualAddress: Test = ({ entities }) =>
  Number(columnValue(entities, 'ServiceLineAddress.AddressSource')) === MANUAL_ADDRESS;
const isProductOrQuote: Test = ({ field }) =>
  [field.columnId, field.columnName].some(
    (id) => ControlUtils.hasProduct(id) || ControlUtils.isMCOQuoteHeaderField(id),
  );

/** The order matters: the first rule that fits decides. */
const controlRules: readonly ControlRule[] = [
  { type: 'AddressControl', fits: endsWith('Address') },
  { type: 'PhoneControl', fits: endsWith(...PHONES) },
  {
    type: 'SingleLineTextBoxOverrideValue',
    // Stands before the rule for `picksFromTable`, so a statistics column with `Col` and `Tbl`
    // does not become a list.
    fits: ({ field }) => ControlUtils.isSalesStatisticsField(field.columnName),
  },
  { type: 'MailControl', fits: endsWith(MAIL) },
  { type: 'NumericTextBox', fits: all(laidOutAs('SingleLineTextBox'), holdsNumber) },
  { type: 'ComboBox', fits: isPriceOrigin },
  { type: 'SingleLineTextBox', fits: all(isSwitch, hasManualAddress) },
  { type: 'SwitchComboBox', fits: isSwitch },
  {
    type: 'NumericTextBox',
    fits: all(isInspectionResult, (facts) => facts.inspectionResultType === NUMERIC_RESULT),
  },
  {
    type: 'SingleLineTextBox',
    fits: all(isInspectionResult, (facts) => (facts.inspectionResultType ?? 0) <= LAST_TYPED_RESULT),
  },
  { type: 'VirtualizedSearchComboBox', fits: picksFromTable },
  { type: 'SingleLineTextBoxOverrideValue', fits: all(isTextOrCombo, isProductOrQuote) },
  { type: 'ElasticSearchControl', fits: all(isOnlineBrowse, hasData('ESType')) },
  { type: 'ElasticSearchControl', fits: all(isOnlineBrowse, hasData('ESIndex')) },
];

/** The type of the control that edits a field. */
export const controlTypeOf = (facts: FieldFacts): string =>
  controlRules.find((rule) => rule.fits(facts))?.type ?? facts.field.fieldType;

/** A phone field offers to write a text message only for a contact's mobile number. */
export const hasMessageButton = (columnName: string): boolean => columnName === 'Contact.CellPhone';
