/*
 * Parses one small form from XML text and runs the dialog helpers on it: lookups of fields and
 * tables, rules kept in escaped text, triggers and tabs. The parsed form is shared by the tests.
 * The trigger tests also share the map that `DialogTriggerMap` holds between calls, so each of
 * them clears it first. The last test stores a group and switches on a feature, which the tests
 * before it do not see.
 */
import { expect, test } from 'vitest';
import { TableIDs } from '../constants';
import { features } from '../facts/features';
import { ServiceAssignmentLocalStorage } from '../storage/ServiceAssignmentLocalStorage';
import { DialogTriggerEvaluator } from './DialogTriggerEvaluator';
import { DialogTriggerMap, makeTriggeredMap } from './DialogTriggerMap';
import { DialogUtils } from './DialogUtils';
import { visibleGroups } from './visibleGroups';

/**
 * The label is the name plus "!", so an expected label cannot be mistaken for the name itself.
 */
const field = (name: string, more = '') =>
  `<field name="${name}" type="ComboBox" translatedname="${name}!" ${more}/>`;
const trigger = (event: string, condition: string, setter: string) =>
  `<trigger event="${event}" operator="and"><condition ${condition}/><setter ${setter}/></trigger>`;
/**
 * Ids come in both cases ("f1", "F2", "a1"), since lookups and trigger maps must not depend on it.
 * "Meters" has no table before a dot.
 */
const form = DialogUtils.parseDialogXml(`<dialog>
  <maintables><table name="Time" tableid="f1"/></maintables>
  <subtables><table name="Order" tableid="F2"/></subtables>
  <groups><group id="a1" translatedname="Report">
    <section id="a2" translatedname=""><fields>
      ${field('Time.Type', 'mandatory="1"')} ${field('Time.Start')} ${field('Order.Number')} ${field('Meters')}
    </fields></section>
  </group></groups>
  <triggers>
    ${trigger('onload', 'column="Time.Type" operator="isnull"', 'type="group" id="a1" action="enable"')}
    ${trigger('onchanged', 'column="Time.Type" operator="equal" value="31"', 'type="column" name="Time.Start" action="setvalue" value="8"')}
    ${trigger('onchanged', 'column="Time.Type" operator="greaterthan" value="4"', 'type="column" name="Time.Type" action="removemandatory"')}
  </triggers></dialog>`);

test('a form with one of each is read like any other', () => {
  expect(DialogUtils.getFieldsByType(form, ['ComboBox']).map((one) => one['@attributes'].name)).toEqual([
    'Time.Type',
    'Time.Start',
    'Order.Number',
    'Meters',
  ]);
  // The form says "F2": table ids are compared without regard to case.
  expect(DialogUtils.getSubTableAttributesByTableId('f2', form)).toMatchObject({ name: 'Order' });
  // "None" has no field on the form, so it gets no entry instead of an empty label.
  expect(DialogUtils.findColumnLabelFromDialog(form, 'Time', ['Type', 'None'])).toEqual({
    'Time.Type': 'Time.Type!',
  });
  // `Time` is there already and stays as given, without a `Start`. `Order` is not, so it is added
  // with its form column as null. "Meters" names no table and adds nothing.
  expect(DialogUtils.addDialogEntities(form, { Time: { Type: 1 } })).toEqual({
    Time: { Type: 1 },
    Order: { Number: null },
  });
  expect(() => DialogUtils.parseDialogXml('<dialog><groups/></dialog>')).toThrow('names no main table');
});

// "%u00E4" is no valid URI escape, so `decodeURIComponent` throws and the fallback turns hex E4
// into "ä". "%C3%A4" is read as UTF-8 instead. The number 20 comes out as the text "20".
test.each([
  ['VOKL@EditFilterList={%22MaxLength%22:20}', '20'],
  ['VOKL@Text={"MaxLength":"%u00E4%E4"}', 'ää'],
  ['VOKL@Text={%22MaxLength%22:%22%C3%A4%22}', 'ä'],
  ['VOKL@Text=%7B%22MaxLength%22%3A20%7D', '20'],
  ['VOKL@Text={broken', undefined],
  [undefined, undefined],
])('user-defined data %s', (data, value) => {
  expect(DialogUtils.getUserDefinedValue(data, 'MaxLength')).toBe(value);
});

test('triggers set a value when their column changes, not over what is typed afterwards', () => {
  const { generateSetterMapForOnChange, generateSetterMapForOnLoad } = DialogTriggerEvaluator;
  let before = {};
  const evaluate = (changes: Record<string, unknown>) => {
    // The column setters of the last round go first; the group that was set on load stays in the
    // map.
    DialogTriggerMap.removeColumnSetterFromTriggerMap();
    const loaded = { Time: { Type: 41 } };
    const setters = generateSetterMapForOnChange(form.triggers, loaded, changes, before);
    // Remembered only after the setters were made: set earlier, the new changes would equal the
    // old ones and nothing would count as changed.
    before = changes;
    DialogTriggerMap.setupDialogTriggeredMap(form.groups, setters);
    return DialogTriggerMap.getDialogTriggeredMap()?.column;
  };
  DialogTriggerMap.clearDialogTriggerMap();
  DialogTriggerMap.setupDialogTriggeredMap(
    form.groups,
    generateSetterMapForOnLoad(form.triggers, { Time: {} }),
  );
  // `Time` has no `Type`, so the "isnull" condition holds and the group is enabled, under its id
  // in upper case.
  expect(DialogTriggerMap.getDialogTriggeredMap()).toEqual({
    group: [{ id: 'A1', visible: true, enabled: true }],
    section: [],
    column: [],
  });
  const start = { name: 'Time.Start', visible: true, enable: true, mandatory: false };
  const type = { name: 'Time.Type', visible: true, enable: true, mandatory: false, clearValue: false };
  // 31 replaces the loaded 41, so "equal 31" sets the start to 8. 31 is also greater than 4 as a
  // number, though not as text, so `Time.Type` is no longer mandatory. The list follows the fields
  // of the form, not the triggers.
  expect(evaluate({ 'Time.Type': '31' })).toEqual([
    type,
    { ...start, clearValue: false, setValue: true, value: '8', columnToSet: 'Time.Start' },
  ]);
  // The type was 31 in the last round too, so `setValue` is absent and the typed 9 stays.
  expect(evaluate({ 'Time.Type': '31', 'Time.Start': '9' })?.[1]).toEqual({
    ...start,
    value: '8',
    columnToSet: 'Time.Start',
  });
});

test('a hidden group keeps its fields as they are, and a map of its own touches no other', () => {
  DialogTriggerMap.clearDialogTriggerMap();
  const setters = {
    group: [{ id: 'A1', action: 'hide' }],
    section: [],
    column: [{ name: 'Time.Type', action: 'disable' }],
  };
  // The setter for `Time.Type` leaves no entry in `column`, because its field lies in the hidden
  // group.
  expect(makeTriggeredMap(form.groups, setters)).toEqual({
    group: [{ id: 'A1', visible: false, enabled: false }],
    section: [],
    column: [],
  });
  expect(DialogTriggerMap.getDialogTriggeredMap()).toBeNull();
});

test('a safety check with remarks is no tab of its assignment', () => {
  const table = { '@attributes': { name: '', tableid: TableIDs.ServiceAssignment.toLowerCase() } };
  // Only the main table is exchanged; without a map no trigger hides a tab.
  const tabs = () => visibleGroups({ ...form, maintables: { table } }, null);
  const group = { DialogGroupID: 'a1', FilterGroupID: '', FieldAttributes: null };
  ServiceAssignmentLocalStorage.safetyInspectionGroup.set(group);
  expect(tabs()).toHaveLength(1);
  // Now the stored "a1" matches the form's only group, and no tab is left.
  features.list = [{ FeatureID: 'AllowRemarksAgainstSafetyCheckTasks', Enabled: true }];
  expect(tabs()).toHaveLength(0);
});
