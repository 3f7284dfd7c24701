/*
 * Reads the layouts of all lists in an assignment's dialog and stores the few that later work
 * needs. keepChildLayouts collects the lists, runs their layouts through the RULES table, whose
 * entries match and store them, and last notes which lists and features it did this for. A later
 * call with the same note returns at once.
 */
import { YorpUtils } from 'tavrin-common/common/device/YorpUtils';
import { DialogUtils } from 'tavrin-common/common/dialogs/DialogUtils';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import type { DialogDefinition } from 'tavrin-common/common/records/dialogs';
import type { FilterLayoutResponse } from 'tavrin-common/common/records/lists';
import { storedText } from 'tavrin-common/common/storage/LocalStore';
import { ServiceAssignmentLocalStorage as Kept } from 'tavrin-common/common/storage/ServiceAssignmentLocalStorage';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { requireAll } from 'tavrin-common/services/assignments/requireAll';
import { FilterListService } from 'tavrin-common/services/FilterListService';
import { startOfToday } from 'tavrin-common/services/filterlists/contentRequest';

/** Names the lists whose layouts have been read, and the features by which some of them were chosen. */
const readLists = storedText('all_layout_loaded');
/**
 * Part of the note, so switching one of them has the layouts read and chosen again.
 */
const CHOOSING = [
  'AllowRemarksAgainstSafetyCheckTasks',
  'PredefinedMiscCostForTkw402',
  'UseTkw402MiForMiscCost',
] as const;

const linksTo =
  (rowLink: string) =>
  ({ MainTableID, RowLink }: FilterLayoutResponse): boolean =>
    Boolean(MainTableID) && RowLink === rowLink;

const isSafetyList = ({ RowLink }: FilterLayoutResponse): boolean =>
  IsFeatureEnabled('AllowRemarksAgainstSafetyCheckTasks') && RowLink === 'ReportSafetyInspectionLines';

/**
 * Searches the dialog for the group with a field that shows this list, and stores the ids of both.
 * Without such a field nothing is stored.
 */
function keepSafetyGroup({ FilterGroupID }: FilterLayoutResponse, dialog: DialogDefinition): void {
  for (const group of dialog.groups.group) {
    const field = group.section
      .flatMap(DialogUtils.getDialogSectionFields)
      .find((each) => StringUtils.equalsIgnoreCase(each['@attributes'].filtergroupid, FilterGroupID));
    if (!field) continue;
    const DialogGroupID = group['@attributes'].id.toUpperCase();
    Kept.safetyInspectionGroup.set({ DialogGroupID, FieldAttributes: field['@attributes'], FilterGroupID });
    return;
  }
}

interface Rule {
  matches(layout: FilterLayoutResponse): boolean;
  keep(layout: FilterLayoutResponse, dialog: DialogDefinition): void;
}

/** Each rule keeps the first layout that it matches. */
const RULES: readonly Rule[] = [
  {
    // The safety list is left to the next rule. With its feature off, isSafetyList matches nothing
    // and such a list can be taken here.
    matches: (layout) =>
      YorpUtils.getTableNameFromTableId(layout.MainTableID) === 'ServiceAssignmentElementValue' &&
      !isSafetyList(layout),
    keep: Kept.inspectionTaskLayout.set,
  },
  { matches: isSafetyList, keep: keepSafetyGroup },
  {
    matches: linksTo('Material'),
    keep(layout) {
      Kept.materialLayout.set(layout);
      Kept.materialFilterGroupId.set(layout.FilterGroupID);
    },
  },
  {
    matches: linksTo('TimeReport'),
    keep: (layout) => Kept.timeReportFilterGroupId.set(layout.FilterGroupID),
  },
  {
    matches: linksTo('Expense'),
    keep(layout) {
      Kept.miscCostFilterGroupId.set(layout.FilterGroupID);
      if (IsFeatureEnabled('PredefinedMiscCostForTkw402')) Kept.miscCostLayout.set(layout);
    },
  },
  { matches: linksTo('AssignmentMeterReading'), keep: Kept.meterLayout.set },
];

/**
 * Keeps the layouts of the assignment's lists that reporting and the status checks need, once for each choice of lists.
 * Rejects while another try may bring more. A list that the server refuses is asked for again the next day.
 */
export async function keepChildLayouts(dialog: DialogDefinition): Promise<void> {
  const lists = DialogUtils.getListIds(dialog);
  const wanted = [...lists, ...CHOOSING.filter(IsFeatureEnabled)].join();
  // Matches only until the day changes, while the plain text holds until the lists or features do.
  const untilTomorrow = `${wanted} ${startOfToday()}`;
  if ([wanted, untilTomorrow].includes(readLists.get() ?? '')) return;
  const reads = await Promise.allSettled(
    lists.map((id) => FilterListService.getFilterLayout(id, 'WAIT_UNLESS_KEPT')),
  );
  // Failed and empty reads drop out here, which makes the count below differ.
  const layouts = reads.flatMap((read) => (read.status === 'fulfilled' && read.value) || []);
  for (const { matches, keep } of RULES) {
    const layout = layouts.find(matches);
    if (layout) keep(layout, dialog);
  }
  // Comes after the rules, so what did arrive is stored, and before the note, so a throw leaves
  // the next call to read again.
  requireAll(reads);
  // Of 6 lists with 5 layouts, the note carries today's date.
  readLists.set(layouts.length === reads.length ? wanted : untilTomorrow);
}
