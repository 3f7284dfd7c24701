/*
 * Describes the form on which a technician passes on a sales lead, as plain data with rules and
 * triggers that tie the fields together. An item is either picked or typed: ProductText is
 * disabled by a ProductID, and a trigger clears it once ProductID has a value. Choosing a contact
 * copies phone and e-mail into the lead, and the list of contacts is held to the lead's own
 * account. On loading, a lead without a responsible gets the value 'SALES', so one that was
 * already assigned is left alone.
 */
import {
  checkBox,
  dateTime,
  decimalNumber,
  longText,
  mandatory,
  onlineSearch,
  picked,
  relation,
  reminder,
  responsible,
  salesPerson,
  text,
} from '../../forms/fields';
import type { Form, Trigger } from '../../forms/formXml';
import { disabledBy, formatted, limited, matching, onlyWhile, whenEmpty } from '../../forms/rules';

/**
 * The check box, the condition below and the triggers must all name the same column, or ticking
 * the box would no longer reach the other fields.
 */
const CALL_BACK = 'Opportunity.CallBack';
/**
 * Shared by the call time and the reminder, so the two appear and disappear together: they show
 * while the column is 1.
 */
const whenCalledBack = onlyWhile('Show', [CALL_BACK, '==', 1]);

/** What is typed here outlives a contact of whom it is not known. */
const REACHED_BY = ['Opportunity.Phone', 'Opportunity.EMail'];

/**
 * Gives four triggers: two events, each with one case for 1 and one for anything else. 'onload'
 * sets the phone right for a lead that is opened with the box already ticked, 'onchanged' follows
 * the box while the form is open. Both cases are needed, as a phone once made mandatory would stay
 * so after the box is cleared. The field itself is declared without the mandatory rule.
 */
const callBackTriggers = (['onload', 'onchanged'] as const).flatMap((event): Trigger[] => [
  {
    event,
    when: { column: CALL_BACK, operator: 'equal', value: '1' },
    set: [{ type: 'column', name: 'Opportunity.Phone', action: 'makemandatory' }],
  },
  {
    event,
    when: { column: CALL_BACK, operator: 'notequal', value: '1' },
    set: [{ type: 'column', name: 'Opportunity.Phone', action: 'removemandatory' }],
  },
]);

/** A technician has seen something that the customer may want to buy, and tells the sales people. */
export const leadForm: Form = {
  name: 'Sales lead',
  mainTable: 'Opportunity',
  subTables: ['Account', 'Contact'],
  groups: [
    {
      title: 'Sales lead',
      sections: [
        {
          title: 'What the customer may want to buy',
          fields: [
            longText('Opportunity.Description', 'Description', mandatory),
            onlineSearch('ItemSearch', 'Find the item by its name', {
              ESType: 'Item',
              ESSubType: 'ItemProduct',
              Cols: [['Product.ProductNo'], ['ProductDescription.ProductName']],
              SetVal: ['Product.PrimaryKey=Opportunity.ProductID'],
            }),
            picked('Opportunity.ProductID', 'Item number', { Tbl: 'Product', Col: ['Product.ProductNo'] }),
            text('Opportunity.ProductText', 'Item that is not listed', disabledBy('Opportunity.ProductID')),
            decimalNumber(
              'Opportunity.Amount',
              'Estimated value (EUR)',
              limited({ AllowZero: false, AllowNegative: false, MaxDec: 2 }),
            ),
            salesPerson('Opportunity.SalesPerson', 'Salesperson'),
            responsible('Opportunity.Responsible', 'Who calls the customer'),
          ],
        },
        {
          title: 'Whom to ask',
          fields: [
            relation('Opportunity.ContactID', 'Contact', ['Opportunity', 'Contact'], {
              Ftr: 'Contact.AccountID=Opportunity.AccountID',
              SetVal: ['Contact.Phone=Opportunity.Phone', 'Contact.EMail=Opportunity.EMail'],
              IgnoreNullOnSetVal: REACHED_BY,
              OmitClr: REACHED_BY,
            }),
            text(
              'Opportunity.Phone',
              'Phone',
              formatted('+n nnn nnnn', 'nnn nnnn', '+n nnn nnn nnnn', 'nnn nnn nnnn'),
            ),
            text(
              'Opportunity.EMail',
              'E-mail',
              matching(/^\S+@\S+\.\S+$/, 'Enter it like "name@example.com".', 60),
            ),
            text('Opportunity.City', 'City', whenEmpty('Opportunity.City', 'Account.City')),
            checkBox(CALL_BACK, 'Wants to be called back'),
            dateTime('Opportunity.StartDATE', 'Call on', whenCalledBack),
            reminder('Opportunity.OutlookReminderDATE', 'Reminder', whenCalledBack),
          ],
        },
      ],
    },
  ],
  triggers: [
    ...callBackTriggers,
    {
      event: 'onchanged',
      when: { column: 'Opportunity.ProductID', operator: 'isnotnull' },
      set: [{ type: 'column', name: 'Opportunity.ProductText', action: 'clearvalue' }],
    },
    {
      event: 'onload',
      when: { column: 'Opportunity.Responsible', operator: 'isnull' },
      set: [{ type: 'column', name: 'Opportunity.Responsible', action: 'setvalue', value: 'SALES' }],
    },
  ],
};
