/*
 * Wraps a multiline text field and adds a button that opens the map. The field hands its current
 * address to the button, while the rest of the place comes from the record in the detail store
 * when the button is tapped.
 */
import { CodeGroupIDs } from '../../common/constants';
import { splitColumnName } from '../../common/entities/entityMaps';
import { MapUtils } from '../../common/lists/MapUtils';
import { DetailStore } from '../../stores/DetailStore';
import { IconButton } from '../kit/buttons/IconButton';
import { openMap } from '../kit/device';
import { flushChanges } from '../kit/fields/useDelayedChange';
import { text } from '../kit/text';
import { TextField } from './text/TextField';
import type { TextFieldProps } from './text/textRules';

/** A street address with a button that shows it on the map, together with the city and country of its record. */
export function AddressControl(props: TextFieldProps) {
  function showOnMap(address: string): void {
    // Has to come before the store is read: changes that are still held back by the typing delay
    // would otherwise be missing from the record.
    flushChanges();
    const [table] = splitColumnName(props.controlName);
    const countries = DetailStore.getCodeGroups()[CodeGroupIDs.KEY_CODEGROUP_COUNTRYCODE];
    openMap(MapUtils.setMapAddressDialog(address, DetailStore.getCurrentEntities(true)[table], countries));
  }
  const button = (address: string) => (
    <IconButton
      className="txt-address-button"
      source="#icon-map-pin"
      label={text('Label_ShowOnMap', 'Show on map')}
      onClick={() => showOnMap(address)}
    />
  );
  return <TextField control={props} isMultiline valueClassName="is-address" buttons={button} />;
}
