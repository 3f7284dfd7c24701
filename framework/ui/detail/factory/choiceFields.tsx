// The fields whose value is picked: a code, a row of a table, a user, or what an online search finds.
import { SalesPersonResponsibleType } from '../../../common/constants';
import { YorpUtils } from '../../../common/device/YorpUtils';
import { BrowseButtons } from '../../controls/BrowseButtons';
import { BrowseControl } from '../../controls/BrowseControl';
import { ComboBoxControl } from '../../controls/ComboBoxControl';
import { SalesPersonResponsibleControl } from '../../controls/SalesPersonResponsibleControl';
import { SwitchComboBox } from '../../controls/SwitchComboBox';
import type { ColumnUpdate } from '../../kit/fields/fieldTypes';
import { ElasticSearchControl } from '../../lists/online/ElasticSearchControl';
import { FilterBrowseListControl } from '../../lists/online/FilterBrowseListControl';
import { type FieldProps, type FieldRenderers, useForm } from '../formTypes';
import { controlProps } from './controlProps';

/** The columns that name a related record, where that is not its "Name". */
const NAME_COLUMNS: Readonly<Record<string, readonly string[]>> = {
  Account: ['Name1'],
  Contact: ['FirstName', 'Surname'],
};

function useLinkedProps(props: FieldProps) {
  const form = useForm();
  return {
    ...controlProps(props, form),
    isNewEntity: form.isNewEntity,
    onSetValueOfCustomizedComboBox: form.changeColumns,
    onGivenValues: (given: readonly ColumnUpdate[]) => form.noteGiven(props.field.columnName, given),
  };
}

function Code(props: FieldProps) {
  const form = useForm();
  return (
    <ComboBoxControl
      {...controlProps(props, form)}
      codeGroup={props.codes}
      trigger={{ columnToSet: props.columnToSet }}
      filterGroupId={form.filterGroupId}
      isNewEntity={form.isNewEntity}
      validateCodeEventDescription={form.validateCodeEventDescription}
    />
  );
}

const Switched = (props: FieldProps) => <SwitchComboBox {...useLinkedProps(props)} />;
function Browse(props: FieldProps) {
  const { isFromTransaction, reportFault } = useForm();
  return (
    <BrowseControl {...useLinkedProps(props)} isFromTransaction={isFromTransaction} onFault={reportFault} />
  );
}
const SalesPerson = (props: FieldProps) => (
  <SalesPersonResponsibleControl
    {...useLinkedProps(props)}
    controlType={SalesPersonResponsibleType.SALESPERSON}
  />
);
const Responsible = (props: FieldProps) => (
  <SalesPersonResponsibleControl
    {...useLinkedProps(props)}
    controlType={SalesPersonResponsibleType.RESPONSIBLE}
  />
);

/**
 * A related record is picked from the base data, unless the application browses such records itself. The field's
 * definition may narrow the choice, and have it fill other columns.
 */
function Relation(props: FieldProps) {
  const form = useForm();
  const linked = useLinkedProps(props);
  const { columnId, label, subtableId1, subtableId2, userDefinedData } = props.field;
  const Tbl = YorpUtils.getTableNameFromTableId(subtableId1);
  const relations = form.permissions?.relations;
  if (relations || !Tbl)
    return (
      <BrowseButtons {...relations} {...{ columnId, label, subtableId1, subtableId2 }} browseType={Tbl} />
    );
  const Col = (NAME_COLUMNS[Tbl] ?? ['Name']).map((column) => `${Tbl}.${column}`);
  return <BrowseControl {...linked} userDefinedData={{ Tbl, Col, OrderBy: Col[0], ...userDefinedData }} />;
}

/** The two online fields are buttons and show no value, so a record that is only read does without them. */
function OnlineSearch({ field, isReadOnly, isDisabled }: FieldProps) {
  const form = useForm();
  return isReadOnly ? null : (
    <ElasticSearchControl
      label={field.label}
      userDefinedData={field.userDefinedData}
      isDisabled={isDisabled}
      isESDisplayImage={form.isESDisplayImage}
      onSetValueOfCustomizedComboBox={form.changeColumns}
    />
  );
}

function OnlineBrowse({ field, isReadOnly, isDisabled }: FieldProps) {
  const form = useForm();
  return isReadOnly ? null : (
    <FilterBrowseListControl
      label={field.label}
      filterGroupId={field.filterGroupId ?? ''}
      userDefinedData={field.userDefinedData}
      isDisabled={isDisabled}
      wayWithoutList={form.wayWithoutList}
      onFilterBrowseSelect={form.pickRow}
    />
  );
}

export const choiceFields: FieldRenderers = {
  ComboBox: Code,
  SwitchComboBox: Switched,
  BrowseControl: Browse,
  VirtualizedSearchComboBox: Browse,
  SalesPersonControl: SalesPerson,
  ResponsibleControl: Responsible,
  RelationControl: Relation,
  ElasticSearchControl: OnlineSearch,
  OnlineFilterBrowseControl: OnlineBrowse,
};
