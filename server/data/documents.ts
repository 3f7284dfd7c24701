/*
 * Supplies the document rows that exist from the start: pictures, a drawing and an instruction,
 * each written here as SVG text. A row of the list becomes a record with name and value attributes
 * and one file, whose text is encoded as base64. Item and serial number are stored as attributes,
 * so they are what links a document to a machine.
 */
import { document } from './keys';
import type { At, Tables } from './rows';

/**
 * These texts go through btoa, which throws on characters beyond Latin-1, so labels or symbols
 * added to a picture have to stay within that range. Shapes are painted in the order written: the
 * small circle must follow the large one to be seen.
 */
const pump = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 320 160">
<path fill="#56677a" d="M20 138h280v10H20z"/><rect x="30" y="50" width="120" height="74" rx="8" fill="#8496a8"/>
<path stroke="#66788b" stroke-width="6" d="M42 66h96M42 82h96M42 98h96"/><path fill="#b9c6d3" d="M150 78h46v18h-46z"/>
<circle cx="232" cy="87" r="42" fill="#2f6fb5"/><circle cx="232" cy="87" r="15" fill="#1f4f86"/>
<path fill="#2f6fb5" d="M232 20h30v60h-30zM272 72h28v30h-28z"/></svg>`;

const crane = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 320 160">
<path fill="#56677a" d="M20 138h280v10H20z"/><path fill="#8496a8" d="M40 40h14v98H40zM266 40h14v98h-14z"/>
<path fill="#e8a317" d="M30 22h260v20H30z"/><rect x="150" y="38" width="52" height="28" rx="4" fill="#2f6fb5"/>
<path fill="none" stroke="#56677a" stroke-width="5" stroke-linecap="round" d="M176 68v34a10 10 0 1 1-10 10"/></svg>`;

const boiler = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 320 160">
<path fill="#56677a" d="M20 138h280v10H20zM90 120h16v18H90zM214 120h16v18h-16z"/><path fill="#8496a8" d="M210 14h24v44h-24z"/>
<rect x="60" y="50" width="200" height="74" rx="30" fill="#2f6fb5"/><path fill="#1f4f86" d="M150 50h8v74h-8zM196 50h8v74h-8z"/>
<circle cx="106" cy="87" r="18" fill="#fff"/><path stroke="#1b2733" stroke-width="4" d="m106 87 9-10"/></svg>`;

const door = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 320 160">
<path fill="#56677a" d="M20 138h280v10H20z"/><path fill="#8496a8" d="M80 16h160v122H80z"/>
<path fill="#b9d6f0" d="M90 40h66v98H90zM164 40h66v98h-66z"/><path fill="#2f6fb5" d="M146 23h28v10h-28zM90 84h66v8H90zM164 84h66v8h-66z"/></svg>`;

/**
 * Fill and stroke are set on the root and inherited, so the shapes stay outlines without colours
 * of their own.
 */
const drawing = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 320 160" fill="none" stroke="#1b2733" stroke-width="2">
<path d="M20 80h280M232 20v130" stroke-dasharray="12 5 2 5"/><circle cx="232" cy="80" r="42"/><circle cx="232" cy="80" r="15"/>
<path d="M30 46h120v68H30zM150 70h40v20h-40z"/></svg>`;

const steps = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 320 160" font-family="sans-serif" font-size="18">
<text x="20" y="28">1. Close the valve.</text><text x="20" y="56">2. Let the pressure off.</text>
<text x="20" y="84">3. Pull the coupling.</text><text x="20" y="112">4. Change the seal.</text>
<text x="20" y="140">5. Put the coupling back.</text></svg>`;

/**
 * By position: document type, item number, serial number, label, file name, MIME type, content.
 * Keys come from the position in this list: the first row gets document(1) and pid document(101),
 * the sixth document(6) and document(106). New rows therefore belong at the end, as one in the
 * middle would renumber those after it. A null serial number is kept as an attribute with the
 * value null; the pictures have it because they show a model, not one machine.
 */
const kept = [
  ['Item Image', 'PUMP-70', null, 'Process pump', 'pump.svg', 'image/svg+xml', pump],
  ['Equipment Drawings', 'PUMP-70', 'P-7', 'Section of the pump', 'section.svg', 'image/svg+xml', drawing],
  [
    'Equipment related documents',
    'PUMP-70',
    'P-7',
    'How to change the seal',
    'seal.svg',
    'image/svg+xml',
    steps,
  ],
  ['Item Image', 'CRANE-20', null, 'Bridge crane', 'crane.svg', 'image/svg+xml', crane],
  ['Item Image', 'BOILER-2', null, 'Steam boiler', 'boiler.svg', 'image/svg+xml', boiler],
  ['Item Image', 'DOOR-4', null, 'Sliding door', 'door.svg', 'image/svg+xml', door],
] as const;

/** What the document server holds about machines before anybody adds something. */
export const documents = (at: At): Tables => ({
  Document: kept.map(([type, item, serial, label, filename, mimetype, content], index) => ({
    PrimaryKey: document(index + 1),
    pid: document(index + 101),
    createdTS: new Date(at(-90, '09:00')).toISOString(),
    createdBy: 'office@example.com',
    attributes: Object.entries({
      VOKL_DocType: type,
      Item_Number: item,
      Serial_Num: serial,
      VOKL_Status: '20',
      VOKL_Label: label,
    }).map(([name, value]) => ({ name, value })),
    contents: [{ base64: btoa(content), mimetype, filename }],
  })),
});
