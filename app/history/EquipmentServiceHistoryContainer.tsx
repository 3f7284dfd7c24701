import './EquipmentServiceHistoryContainer.css';
import { EmptyStateIconTypes } from 'tavrin-common/common/constants';
import { useModel } from 'tavrin-common/ui/kit/follow';
import { moveAlongTabs } from 'tavrin-common/ui/kit/layout/TabBar';
import { BusyIndicator } from 'tavrin-common/ui/kit/notices/BusyIndicator';
import { text } from 'tavrin-common/ui/kit/text';
import { useBackButton } from 'tavrin-common/ui/kit/useBackButton';
import type { ServiceHistoryTab } from '../base/AppConstants';
import { TitleWithButtons } from '../base/kit/TitleWithButtons';
import { RouterAPI } from '../base/navigation/RouterAPI';
import { EquipmentServiceHistoryOperationNotes } from './EquipmentServiceHistoryOperationNotes';
import { EquipmentServiceHistoryTab } from './EquipmentServiceHistoryTab';
import { HistoryBlocks } from './HistoryBlocks';
import { HistoryModel } from './HistoryModel';
import { detailBlocks, meterBlocks, reportBlocks } from './historyFields';
import { NoRecords } from './NoRecords';

const TABS: readonly (readonly [ServiceHistoryTab, key: string, fallback: string])[] = [
  ['DETAILS', 'Label_Details', 'Details'],
  ['OPERATION_NOTES', 'Label_OperationNotes', 'Operation Notes'],
  ['METER_READINGS', 'Label_MeterReadings', 'Meter Readings'],
  ['SERVICE_REPORTS', 'Label_ServiceReport', 'Service Report'],
];

/** The screen of the route "/EquipmentServiceHistory/<key>": one past operation, only to be read. */
export function EquipmentServiceHistoryContainer() {
  const model = useModel(() => new HistoryModel(RouterAPI.history.location.pathname.split('/')[2] ?? ''));
  useBackButton(() => model.goBack());
  const [, key = '', fallback] = TABS.find(([tab]) => tab === model.selectedTab) ?? [];
  return (
    <>
      <header className="header">
        <TitleWithButtons
          title={text('Label_EquipmentServiceHistory', 'Equipment Service History')}
          detailView
          isForChildView
          onActionButtonClick={() => model.goBack()}
        />
      </header>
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

function TabContent({ model }: { model: HistoryModel }) {
  const { entry, report, selectedTab } = model;
  const nothing = <NoRecords icon={EmptyStateIconTypes.EmptyNoData} />;
  if (!entry) return nothing;
  if (selectedTab === 'DETAILS') return <HistoryBlocks blocks={detailBlocks(entry)} />;
  if (selectedTab === 'METER_READINGS') return <HistoryBlocks blocks={meterBlocks(entry)} />;
  if (selectedTab === 'OPERATION_NOTES')
    return <EquipmentServiceHistoryOperationNotes notes={entry.MappedHistoryData.OperationNotes} />;
  if (model.isLoading) return <BusyIndicator />;
  return report ? <HistoryBlocks blocks={reportBlocks(report)} /> : nothing;
}
