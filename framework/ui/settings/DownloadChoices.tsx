/*
 * Offers a date range and the lists of the start menu for download. It keeps no choices of its
 * own: the current ones are read from the settings form, and each change goes straight back to it.
 * The rows follow the menu in NavigationStore, reduced to those that isOffered lets through.
 */
import { useId } from 'react';
import { HuxTableIDs, MenuItemTypes } from '../../common/constants';
import type { StartMenuEntry } from '../../common/records/session';
import { NavigationStore } from '../../stores/NavigationStore';
import { FilterChip } from '../kit/buttons/FilterChip';
import { Dropdown } from '../kit/fields/Dropdown';
import { SelectableFilterItem } from '../kit/fields/SelectableFilterItem';
import { useStore } from '../kit/follow';
import { useLook } from '../kit/layout/UISwitcher';
import { text } from '../kit/text';
import type { SettingsForm } from './SettingsForm';

/**
 * Upper case makes ids equal whatever their spelling in the menu. The key, the id given to choose
 * and the test for a selected row all use this form, so downloadedMenus has to hold upper-case ids
 * too.
 */
const filterId = ({ filter }: StartMenuEntry): string => filter['@attributes'].id.toUpperCase();

/** Accounts are chosen one by one, elsewhere. */
const isOffered = ({ '@attributes': { type }, filter }: StartMenuEntry): boolean =>
  type === MenuItemTypes.filter &&
  filter['@attributes'].maintableid.toUpperCase() !== HuxTableIDs.KEY_MAINTABLE_ACCOUNT;

/** What the other application keeps for offline work. */
export function DownloadChoices({ form }: { form: SettingsForm }) {
  const titleId = useId();
  // Both components take the same props, so the look changes only how a row is drawn.
  const Choice = useLook() === 'modern' ? FilterChip : SelectableFilterItem;
  const menu = useStore(NavigationStore, (store) => store.getStartMenu());
  const { dateRange, downloadedMenus } = form.choices;

  const choose = (isChosen: boolean, id: string): void => {
    // Taking the id out first keeps it from standing twice: with A and B chosen, choosing A again
    // gives B, A, and dropping A gives B.
    const others = form.choices.downloadedMenus.filter((one) => one !== id);
    form.change({ downloadedMenus: isChosen ? [...others, id] : others });
  };
  return (
    <>
      <Dropdown
        label={text('Label_DownloadDateRange', 'Download date range')}
        menuItems={[
          { value: 'ONE_WEEK', description: text('Label_OneWeek', 'One week') },
          { value: 'TWO_WEEKS', description: text('Label_TwoWeeks', 'Two weeks') },
          { value: 'ONE_MONTH', description: text('Label_OneMonth', 'One month') },
        ]}
        selectedDropDownMenu={dateRange}
        onDropDownMenuItemSelected={({ value }) => form.change({ dateRange: String(value) })}
      />
      <section aria-labelledby={titleId}>
        <h2 id={titleId}>{text('Label_DownloadStartMenu', 'Download start menus')}</h2>
        <ul id="entitylist">
          {menu.filter(isOffered).map((entry) => (
            <Choice
              key={filterId(entry)}
              filterId={filterId(entry)}
              filterName={entry['@attributes'].name}
              isSelected={downloadedMenus.includes(filterId(entry))}
              onClick={choose}
            />
          ))}
        </ul>
      </section>
    </>
  );
}
