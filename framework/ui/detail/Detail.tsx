/*
 * Draws the form of one record and connects it to the screen around it. The outer component keys
 * the inner one by record, so another record starts with a new model. That model holds tabs,
 * fields and edit mode; the inner component passes changed props into it, reports the active tab
 * and quick entry back through effects, and draws either the reason for an absence or the tabs
 * with their sections.
 */
import './Detail.css';
import { useEffect, useEffectEvent, useId, useLayoutEffect, useRef } from 'react';
import { DialogGroupIDs } from '../../common/constants';
import { enterFirstEmpty } from '../kit/fields/enterFirstEmpty';
import { useModel } from '../kit/follow';
import { TabBar } from '../kit/layout/TabBar';
import { BusyIndicator } from '../kit/notices/BusyIndicator';
import { DetailForm } from './DetailForm';
import { DialogSectionRenderer } from './DialogSectionRenderer';
import type { DetailProps } from './detailProps';
import { FormFaultNotice, NoRecord, RecordNotice, UnreadNotice } from './FormNotices';
import { keyOrNull } from './form/readRecord';
import { groupIdOf } from './form/tabs';
import { FormContext } from './formTypes';
import { SaveSubmitButtonBar } from './SaveSubmitButtonBar';
import { sayEditComesFirst } from './sayEditComesFirst';
import { useFormScope } from './useFormScope';

/** One record in the form that the server defines for its table. One form shows at a time: they share `DetailStore`. */
export function Detail(props: DetailProps) {
  const { mainTableId, primaryKey, subTablePrimaryKey, orrexRequestTableId } = props;
  // A null part joins as empty text, so table T with key k1 alone gives "T,K1,,". Upper case keeps
  // the same form for keys that differ only in case.
  const record = [mainTableId, primaryKey, subTablePrimaryKey, orrexRequestTableId].map(keyOrNull);
  return <FormOfRecord key={record.join().toUpperCase()} {...props} />;
}

/** Tells the screen a value of the form whenever there is another. */
function useReport<T>(value: T | undefined, listener: ((value: T) => void) | undefined): void {
  const report = useEffectEvent((told: T) => listener?.(told));
  // Only the value is a dependency, so a new listener causes no report by itself. The active tab
  // is an object made anew, so the same tab can be told again; a boolean is told again only when
  // it flips.
  useEffect(() => {
    if (value !== undefined) report(value);
  }, [value]);
}

function FormOfRecord(props: DetailProps) {
  const form = useModel(() => new DetailForm(props));
  useLayoutEffect(() => form.update(props), [form, props]);
  useReport(form.activeTab, props.onGroupChanged);
  useReport(form.hasQuickEntry, props.hasQuickEntryCallback);
  const scope = useFormScope(form, props);
  const panelId = useId();
  const panel = useRef<HTMLDivElement>(null);
  const { absence, shown } = form;
  const missingIn = form.isEditMode && form.activeTab?.isWanted ? shown?.tab.group : undefined;
  // Depends on the group, so typing within it does not start this again and pull the focus away.
  // It waits for edit mode and a wanted tab.
  useEffect(() => (missingIn && panel.current ? enterFirstEmpty(panel.current) : undefined), [missingIn]);

  // The record can have arrived with no tab to display: the model then has neither an absence nor
  // a shown tab, which counts as no dialog.
  if (!shown) {
    const showsLoading = !props.isFromGeneric && !props.isContainerLoading;
    return (
      <div className="record">
        <NoRecord
          absence={absence ?? { why: 'no dialog' }}
          showsLoading={showsLoading}
          onReload={() => void form.reload()}
        />
      </div>
    );
  }
  const { group, index, text: name } = shown.tab;
  // The panel is keyed by group, so changing the tab mounts new fields instead of reusing those of
  // the last one.
  return (
    <div className="record">
      <TabBar
        items={form.tabs}
        selectedTabIndex={index}
        disabled={form.areTabsLocked}
        onDisabledTap={sayEditComesFirst}
        panelId={panelId}
        onTabChanged={(choice) => form.selectTab(choice.index)}
      />
      <div
        key={groupIdOf(group)}
        ref={panel}
        id={panelId}
        className={form.isEditMode ? 'record-form is-edited' : 'record-form'}
        role="tabpanel"
        aria-label={name}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard has to scroll a tab that is only read
        tabIndex={0}
      >
        <FormFaultNotice faults={form.faults} />
        <RecordNotice type="error" message={props.refusal} />
        <RecordNotice type="warn" message={props.lock} />
        <UnreadNotice onReload={() => void form.reload()} />
        <FormContext value={scope}>
          {shown.sections.map((section) => (
            <DialogSectionRenderer
              key={section.index}
              shown={section}
              dataGroupIndex={index}
              controlLocation={form.controlLocation}
            />
          ))}
        </FormContext>
      </div>
      {form.isEditMode && !props.isFromAddMaterial && (
        <SaveSubmitButtonBar
          {...props}
          hasSaveAsCache={!props.isSaveToCacheNotAllowed}
          isSubmitEnabled={!props.isContainerLoading}
          isDetailsTabSelected={groupIdOf(group) === DialogGroupIDs.DETAILS}
        />
      )}
      <BusyIndicator overlay isActive={form.isMapping} />
    </div>
  );
}
