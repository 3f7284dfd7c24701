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
      card(0, 'Contact.ContactIdentifier', 'Name'),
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
      card(0, 'Equipment.SerialNumber', 'Our number'),
      card(1, 'Equipment.ModelDescription', 'Description'),
      card(2, 'Equipment.Status', 'Status'),
    ],
  },
  meters: { ...listsOfAssignment.meters, id: filterGroup(16), rowLink: RowLinks.equipmentMeterReading },
  attributes: {
    id: filterGroup(21),
    mainTable: 'EquipmentAttribute',
    rowLink: RowLinks.equipmentAttribute,
    isClosed: true,
    by: { 'EquipmentAttribute.EquipmentID': 'P2' },
    columns: [
      hidden('EquipmentAttribute.EquipmentAttributeID'),
      card(0, 'Attribute.Description', 'Attribute'),
      card(1, 'EquipmentAttribute.AttributeValue', 'Number'),
      card(1, 'EquipmentAttribute.AttributeValueAlpha', 'Text'),
      hidden('Attribute.AttributeType'),
    ],
  },
  opportunities: {
    id: filterGroup(22),
    mainTable: 'Opportunity',
    rowLink: null,
    by: { 'Opportunity.AccountID': 'P1' },
    orderBy: 'Opportunity.CreateDATE DESC',
    columns: [
      hidden('Opportunity.OpportunityID'),
      card(0, 'Opportunity.Description', 'Description'),
      // Lists show an amount that nobody has entered as 0: the value stands in the form alone.
      card(1, 'Opportunity.CreateDATE', 'Noted on', { type: 3 }),
      hidden('Opportunity.AccountID'),
    ],
  },
} satisfies Readonly<Record<string, ListDefinition>>;
