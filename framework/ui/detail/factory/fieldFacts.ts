import { IsFeatureEnabled } from '../../../common/facts/features';
import { getValueFromFilterRow } from '../../../common/lists/rowValues';
import type { EntityMap } from '../../../common/records/uploads';
import { ParseUtils } from '../../../common/utils/ParseUtils';
import { StringUtils } from '../../../common/utils/StringUtils';
import { ViewTransactionStore } from '../../../stores/ViewTransactionStore';
import type { FieldFacts, FormScope } from '../formTypes';

type Origin = Pick<FormScope, 'mainTableId' | 'isFromTransaction' | 'leftPanelLayout' | 'leftPanelContent'>;

/** A column of the check-list result that the open inspection value belongs to; undefined where nobody knows it. */
function resultColumn(form: Origin, entities: EntityMap, column: 'ResultType' | 'NoOfDecimals') {
  if (form.isFromTransaction) {
    const identity = String(entities.ServiceAssignmentElementValue?.ResultIdentity ?? '');
    const result = ViewTransactionStore.getServiceCheckListResultList().find(({ ResultIdentity }) =>
      StringUtils.equalsIgnoreCase(String(ResultIdentity), identity),
    );
    return ParseUtils.parseInt(result?.[column]);
  }
  if (!form.leftPanelContent) return undefined;
  const [row] = form.leftPanelContent.FilterRow;
  const value = getValueFromFilterRow(form.leftPanelLayout, row, `ServiceCheckListResult.${column}`);
  return ParseUtils.parseWithDefault(value, undefined);
}

/** The decimals of an inspection result. */
export const getNoOfDecimals = (form: Origin, entities: EntityMap): number | undefined =>
  resultColumn(form, entities, 'NoOfDecimals');

/** The facts that all fields of a form share: gathered once for each state of the record, not for each field. */
export const formFacts = (form: Origin, entities: EntityMap): Omit<FieldFacts, 'field'> => ({
  mainTableId: form.mainTableId,
  entities,
  inspectionResultType: resultColumn(form, entities, 'ResultType'),
  hasFeature: IsFeatureEnabled,
});
