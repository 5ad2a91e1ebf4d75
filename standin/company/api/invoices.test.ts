/*
 * Posts one invoice to a test company and checks its amounts in the JSON answer, then fetches the
 * same invoice as a PDF and reads the printed lines back out of its bytes.
 */
import { expect, test } from 'vitest';
import { testCompany } from '../testing';

const server = testCompany();

test('an invoice adds up to the cent, and its document says all that stands on it', async () => {
  const token = await server.signIn();
  const { body } = await server.ask(
    'POST',
    '/billing-invoices',
    {
      to_name: 'Kessock Weir Trust',
      to_email: 'office@kessock.example',
      to_address: '3 Weir Lane\nKessock',
      hourly_rate: 68.5,
      discount_type: 'percentage',
      discount_value: 10,
      payment_details: 'Tarn Valley Bank',
      notes: 'With thanks – “5 € less”, Łódź',
      issue_date: '2026-03-12',
      items: [{ description: 'Plan', hours: 1.25, rate: 68.5 }],
    },
    token,
  );
  // 1.25 h at 68.5 is exactly 85.625, so the half cent must go up to 85.63; ten per cent of that
  // is 8.563, rounded to 8.56, which leaves 77.07.
  expect(body.data).toMatchObject({ subtotal: '85.63', discount_amount: '8.56', total: '77.07' });

  const { url } = server.company;
  const pdf = await fetch(`${url}/api/v1/employee/billing-invoices/${body.data.id}/pdf`, {
    headers: { authorization: `Bearer ${token}` },
  });
  const text = Buffer.from(await pdf.arrayBuffer()).toString('latin1');
  const written = [...text.matchAll(/^\(?(?:BT .* Td )?\((.*)\) '/gm)].map(([, line]) => line);
  // The dash, quotes and euro sign have single-byte codes; Ł has none and is expected as a
  // question mark, while ź falls back to a plain z.
  expect(written).toEqual(
    expect.arrayContaining([
      'To Kessock Weir Trust, office@kessock.example',
      '3 Weir Lane',
      'Subtotal $85.63',
      'Discount -$8.56',
      'Total $77.07',
      'Plan: 1.25 h at $68.50, $85.63',
      'With thanks \x96 \x935 \x80 less\x94, ?\xf3dz',
    ]),
  );
});
