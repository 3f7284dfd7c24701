/*
 * Shows one past operation under a row of tabs. `HistoryModel` holds the chosen tab, the entry,
 * the service report and its loading flags. Clicks on a tab, the back button and a reload all go
 * to the model, and the screen is drawn from what it then holds. While there is no entry, each tab
 * shows the same empty state.
 */
import './EquipmentServiceHistoryContainer.css';
import { EmptyStateIconTypes } from 'tavrin-common/common/constants';
import { useModel } from 'tavrin-common/ui/kit/follow';
import { moveAlongTabs } from 'tavrin-common/ui/kit/layout/TabBar';
import { text } from 'tavrin-common/ui/kit/text';
import { useBackButton } from 'tavrin-common/ui/kit/useBackButton';
import type { ServiceHistoryTab } from '../base/AppConstants';
import { RouterAPI } from '../base/navigation/RouterAPI';
import { EquipmentServiceHistoryDetails } from './EquipmentServiceHistoryDetails';
import { EquipmentServiceHistoryHeader } from './EquipmentServiceHistoryHeader';
import { EquipmentServiceHistoryMeterReadings } from './EquipmentServiceHistoryMeterReadings';
import { EquipmentServiceHistoryOperationNotes } from './EquipmentServiceHistoryOperationNotes';
import { EquipmentServiceHistoryServiceErrorReport } from './EquipmentServiceHistoryServiceErrorReport';
import { EquipmentServiceHistoryTab } from './EquipmentServiceHistoryTab';
import { HistoryModel } from './HistoryModel';
import { NoRecords } from './NoRecords';

/**
 * The order here is the order on the screen. The key and the fallback of each row are spread into
 * `text` as its first two arguments.
 */
const TABS: readonly (readonly [ServiceHistoryTab, key: string, fallback: string])[] = [
  ['DETAILS', 'Label_Details', 'Details'],
  ['OPERATION_NOTES', 'Label_OperationNotes', 'Operation Notes'],
  ['METER_READINGS', 'Label_MeterReadings', 'Meter Readings'],
  ['SERVICE_REPORTS', 'Label_ServiceReport', 'Service Report'],
];

/** The screen of the route "/EquipmentServiceHistory/<key>": one past operation, only to be read. */
export function EquipmentServiceHistoryContainer() {
  // The path starts with a slash, so the first part is empty: "/EquipmentServiceHistory/42" splits
  // into "", "EquipmentServiceHistory" and "42", and index 2 is the key. A path without a key
  // gives an empty string.
  const model = useModel(() => new HistoryModel(RouterAPI.history.location.pathname.split('/')[2] ?? ''));
  // Shares `goBack` with the header's button, so both ways out behave the same.
  useBackButton(() => model.goBack());
  // Finds the label of the chosen tab, to name the panel for screen readers. The empty array keeps
  // the destructuring from throwing when no row matches.
  const [, key = '', fallback] = TABS.find(([tab]) => tab === model.selectedTab) ?? [];
  return (
    <>
      <EquipmentServiceHistoryHeader onBack={() => model.goBack()} />
      <main className="service-history">
        <div className="tabs">
          {/* biome-ignore lint/a11y/noNoninteractiveElementToInteractiveRole: a list of tabs */}
          <ul role="tablist" onKeyDown={moveAlongTabs}>
            {TABS.map(([tab, ...label]) => (
              <EquipmentServiceHistoryTab
                key={tab}
                tab={tab}
                label={text(...label)}
                isSelected={tab === model.selectedTab}
                onTabClick={() => void model.selectTab(tab)}
              />
            ))}
          </ul>
        </div>
        <div role="tabpanel" aria-label={text(key, fallback)}>
          <TabContent key={model.selectedTab} model={model} />
        </div>
      </main>
    </>
  );
}

/**
 * The parent gives this a key per tab, so a switch mounts it anew and no component state passes
 * from one tab to the next.
 */
function TabContent({ model }: { model: HistoryModel }) {
  const { entry, report, selectedTab } = model;
  // Must come first: the branches below hand the entry on, and the one for notes reads a field
  // inside it, which would throw without an entry.
  if (!entry) return <NoRecords icon={EmptyStateIconTypes.EmptyNoData} />;
  if (selectedTab === 'DETAILS') return <EquipmentServiceHistoryDetails entry={entry} />;
  if (selectedTab === 'METER_READINGS') return <EquipmentServiceHistoryMeterReadings entry={entry} />;
  if (selectedTab === 'OPERATION_NOTES')
    return <EquipmentServiceHistoryOperationNotes notes={entry.MappedHistoryData.OperationNotes} />;
  // What remains is the service report. A new tab without a branch of its own would end up here
  // too. The report is held apart from the entry, with its own flags for loading, failure and not
  // being downloaded, and can be fetched again from here.
  return (
    <EquipmentServiceHistoryServiceErrorReport
      isLoading={model.isLoading}
      hasFailed={model.hasFailed}
      isNotDownloaded={model.isNotDownloaded}
      report={report}
      onReload={() => void model.fetchReport()}
    />
  );
}
