import { RowLinks } from 'tavrin-common/common/constants/screens';
import { card, hidden, type ListDefinition } from '../../lists/ListDefinition';
import { filterGroup } from '../keys';
import { listsOfAssignment } from './ofAssignment';

/** The lists in the tabs of a customer and of a machine. */
export const listsOfBaseData = {
  contacts: {
    id: filterGroup(14),
    mainTable: 'Contact',
    rowLink: null,
    by: { 'Contact.AccountID': 'P1' },
    columns: [
      hidden('Contact.ContactID'),
      card(0, 'Contact.FirstName', 'First name'),
      card(0, 'Contact.Surname', 'Last name'),
      card(1, 'Contact.Title', 'Title'),
      card(2, 'Contact.Phone', 'Phone'),
      card(3, 'Contact.EMail', 'E-mail'),
    ],
  },
  machines: {
    id: filterGroup(15),
    mainTable: 'Equipment',
    rowLink: null,
    by: { 'EquipmentAccount.AccountID': 'P1' },
    columns: [
      hidden('Equipment.EquipmentID', { fills: 'P2' }),
      card(0, 'Equipment.ProductNo', 'Item number'),
      card(0, 'Equipment.SerialNumber', 'Serial number'),
      card(1, 'Equipment.ModelDescription', 'Model'),
      card(2, 'Equipment.Status', 'Status'),
    ],
  },
  meters: { ...listsOfAssignment.meters, id: filterGroup(16), rowLink: RowLinks.equipmentMeterReading },
} satisfies Readonly<Record<string, ListDefinition>>;
