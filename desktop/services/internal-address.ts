import { BlockList, isIP } from 'node:net';
import { net } from 'electron';
import { getServers } from '../utils/environment';

/** Networks that the internet does not reach: this machine's, link-local and private ones. */
const INTERNAL = new BlockList();
for (const network of [
  '0.0.0.0/8',
  '10.0.0.0/8',
  '100.64.0.0/10',
  '127.0.0.0/8',
  '169.254.0.0/16',
  '172.16.0.0/12',
  '192.168.0.0/16',
  '::/127',
  'fc00::/7',
  'fe80::/10',
]) {
  const [address = '', prefix] = network.split('/');
  INTERNAL.addSubnet(address, Number(prefix), address.includes(':') ? 'ipv6' : 'ipv4');
}

/** A name that only the system's proxy can resolve leads to no address in here. */
const resolve = (host: string): Promise<string[]> =>
  net.resolveHost(host).then(
    ({ endpoints }) => endpoints.map(({ address }) => address),
    () => [],
  );

function isCompanyHost({ host }: URL): boolean {
  const { api, website } = getServers();
  return [api, website].some((address) => address && new URL(address).host === host);
}

/** Whether an address leads into an internal network. The company's own servers may be in one. */
export async function isInternal(url: URL): Promise<boolean> {
  if (isCompanyHost(url)) return false;
  const host = url.hostname.replace(/^\[|\]$/g, '');
  const addresses = isIP(host) ? [host] : await resolve(host);
  return addresses.some((address) => INTERNAL.check(address, isIP(address) === 6 ? 'ipv6' : 'ipv4'));
}
