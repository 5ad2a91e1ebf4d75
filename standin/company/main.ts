/** `tsx standin/company/main.ts [port] [folder of the built interface]`: the company's server on its own. */
import { startCompany } from './index';

const [port = '4280', interfaceFolder] = process.argv.slice(2);
const company = await startCompany({ port: Number(port), interfaceFolder });
const [first] = company.accounts;
console.log(`The company is at ${company.url}, its controls at ${company.url}/_/`);
console.log(`Sign in as ${first?.email} with ${first?.password}`);

for (const signal of ['SIGINT', 'SIGTERM'] as const) process.once(signal, () => company.stop());
