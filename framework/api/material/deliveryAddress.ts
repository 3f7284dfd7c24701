import type { EntityRecord } from '../../common/records/uploads';
import { LeftPanelLocalStorage } from '../../common/storage/LeftPanelLocalStorage';
import { UuidGenerator } from '../../common/utils/UuidGenerator';
import { ServiceAssignmentService } from '../../services/ServiceAssignmentService';
import { DetailStore } from '../../stores/DetailStore';

const DELIVERY = 7;
const LINE_LENGTH = 36;

/** The columns that a line takes from the delivery address, with their values when there is none. */
const COPIED: EntityRecord = {
  AddressSource: 0,
  AddressType: 0,
  CountryCODE: null,
  TermsOfDeliveryCODE: null,
  MeansOfTransportationCODE: null,
  SecurityCode: null,
  AddressTypeCODE: null,
  PlaceCODE: null,
  County: '',
  Extra: '',
  ZipCode: '',
  Address: '',
  State: '',
  City: '',
  Name: '',
  Phone: '',
  ExternalAddressIdentifier: '',
  YourReference: '',
  Fax: '',
};

const isForDelivery = (address: EntityRecord | undefined): boolean =>
  Number(address?.AddressType) === DELIVERY;

/** Finds the delivery address of the open assignment's order. The open form has it also without a network. */
export async function getMaterialAddress(): Promise<EntityRecord | undefined> {
  const shown = DetailStore.getEntity('ServiceOrderHeadAddress');
  if (isForDelivery(shown)) return shown;
  const orderHeadId =
    LeftPanelLocalStorage.serviceAssignmentData.get()?.orderHeadId ??
    DetailStore.getFieldValue('ServiceAssignment', 'ServiceOrderHeadID');
  if (!orderHeadId) return undefined;
  return (await ServiceAssignmentService.getServiceOrderHeadAddressList(String(orderHeadId))).find(
    isForDelivery,
  );
}

/** Breaks an address into the back office's four lines, between words where it can. What is left over is dropped. */
export function splitAddress(address: string): string[] {
  let rest = address;
  return Array.from({ length: 4 }, () => {
    const lastBlank = rest.length > LINE_LENGTH ? rest.lastIndexOf(' ', LINE_LENGTH) : -1;
    const line = rest.slice(0, lastBlank < 0 ? LINE_LENGTH : lastBlank);
    rest = rest.slice(line.length).replace(/^ /, '');
    return line;
  });
}

/** Makes the address record of a new line. `address` is empty when the order has none. */
export function lineAddress(address: EntityRecord): EntityRecord {
  const [Address1, Address2, Address3, Address4] = splitAddress(String(address.Address ?? ''));
  return {
    PrimaryKey: UuidGenerator.generateUUID().toUpperCase(),
    ...Object.fromEntries(Object.entries(COPIED).map(([column, none]) => [column, address[column] ?? none])),
    Address1,
    Address2,
    Address3,
    Address4,
    FromWarehouseID: null, // a form that asks for it finds it empty
    FromWarehouseLocationID: null,
    ForwardingAgent: '',
    FromWarehouseIdentifier: '',
    FromWarehouseLocation: '',
    FromWarehouseLocationName: '',
    UserAddressTypeCODE: null,
  };
}
