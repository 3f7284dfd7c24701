/*
 * Turns the stored account menu, XML in base64, into plain entries for the lists it holds. The
 * text is fetched from the base data, decoded, parsed and searched for items of type filter;
 * without stored text the result is empty.
 */
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { base64 } from '../../core/codec/base64';
import { xmlParser } from '../../core/codec/xmlParser';
import { BaseDataDbService } from '../../services/basedata/BaseDataDbService';

/** A list that is shown for one account. The ids are in upper case. */
export interface AccountMenuEntry {
  readonly name: string;
  readonly type: string;
  readonly icon: string;
  readonly filterGroupID: string;
  readonly mainTableID: string;
}

const TAG = '[AccountMenuQueueManager - getFiltersinAccountMenu]';

function entriesOf(encoded: string): AccountMenuEntry[] {
  const xml = xmlParser.textToXml(base64.decode(encoded));
  LoggerUtils.trace(`${TAG} PARSED DATA:\n${JSON.stringify(xmlParser.xmlToJson(xml), null, 2)}`);
  return Array.from(xml.querySelectorAll('accountmenu > items > item[type="filter"]'), (item) => {
    // A missing filter element or attribute gives an empty string. An item without a list id is
    // dropped at the end, but one that lacks only its main table stays, with mainTableID empty.
    const ofList = (name: string) => item.querySelector('filter')?.getAttribute(name)?.toUpperCase() ?? '';
    return {
      name: item.getAttribute('name') ?? '',
      type: 'filter',
      icon: item.getAttribute('icon') ?? '',
      filterGroupID: ofList('id'),
      mainTableID: ofList('maintableid'),
    };
  }).filter(({ filterGroupID }) => filterGroupID);
}

/** Reads the lists of the account menu from the base data. */
export async function getFiltersinAccountMenu(): Promise<AccountMenuEntry[]> {
  LoggerUtils.trace(`${TAG} START: Retrieving Filters in Account Menu`);
  const encoded = await BaseDataDbService.fetchNavigationTableFromDb('AccountMenu');
  const entries = encoded ? entriesOf(encoded) : [];
  LoggerUtils.trace(`${TAG} END: Filters in Account Menu successfully retrieved`);
  return entries;
}
