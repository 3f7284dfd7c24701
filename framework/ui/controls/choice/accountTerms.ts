/*
 * Turns the stored key of an account's price list, discount model, language or division into a
 * text by asking for it. The control name selects a reader, which either fetches one record by its
 * key or searches a fetched code group. The conditions are checked first, so a field that fails
 * one causes no fetch.
 */
import { resultOf } from '../../../actions/announce';
import { CodeGroupActionCreator } from '../../../actions/CodeGroupActionCreator';
import { EntityActionCreator } from '../../../actions/EntityActionCreator';
import { Constants, HuxTableIDs } from '../../../common/constants';
import { appDoes } from '../../../common/facts/application';
import { IsFeatureEnabled } from '../../../common/facts/features';
import { DetailControlStore } from '../../../stores/DetailControlStore';
import { isSameKey } from '../recordValues';

type Reader = (value: string, controlName: string) => Promise<unknown>;

const ofRecord =
  (entityName: string): Reader =>
  async (value) => {
    const record = resultOf(await EntityActionCreator.fetchEntity(entityName, value));
    // An empty Description still counts; Name steps in only for null or undefined.
    return record?.Description ?? record?.Name;
  };
const ofCode =
  (group: string, keyColumn: string, textColumn: string): Reader =>
  async (value, controlName) => {
    const codes = resultOf(await CodeGroupActionCreator.fetchCodeGroup(group, controlName));
    // When several codes share the key, the last one wins.
    return codes.findLast((code) => isSameKey(code[keyColumn], value))?.[textColumn];
  };

const TERMS = Constants.ACCOUNT_TERMS_METADATA;
const READERS: Readonly<Record<string, Reader>> = {
  [TERMS.PRICE_LIST_TABLE_ID]: ofRecord('PriceListTable'),
  [TERMS.SERVICE_DISCOUNT_MODEL_ID]: ofRecord('ServiceDiscountModel'),
  [TERMS.LANGUAGE_ID]: ofCode('GetLanguages', 'LanguageID', 'FullName'),
  [TERMS.DIVISION_ID]: ofCode('GetDivisionList', 'PrimaryKey', 'Description'),
};

/** The terms of an account have no codes on the device: the other application asks the server for their texts. */
export const isAccountTerm = (controlName: string): boolean =>
  Object.hasOwn(READERS, controlName) && IsFeatureEnabled('IntegrationOfAccountTermsAndAdressToK8');

/**
 * Undefined means that no lookup took place, as for a blank value or 0; an empty string means that
 * the lookup found no text.
 */
export async function readAccountTerm(controlName: string, value: unknown): Promise<string | undefined> {
  if (!value || !appDoes('readsAccountTerms') || !isAccountTerm(controlName)) return undefined;
  if (!isSameKey(DetailControlStore.getCurrentEntity(), HuxTableIDs.KEY_MAINTABLE_ACCOUNT)) return undefined;
  return String((await READERS[controlName]?.(String(value), controlName)) ?? '');
}
