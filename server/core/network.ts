import { isIPv6 } from 'node:net';
import ipaddr from 'ipaddr.js';

/** What may stand around an address: the port that some proxies add, and the interface of a link-local one. */
const AROUND = /^\[|[\]%].*|(?<=\.\d{1,3}):\d+$/g;

/**
 * The part of an address that stands for one household: an IPv4 address, or the first 64 bits of an IPv6 one. Some
 * homes own all networks that share the first 48. A connection that is already closed has no address any more.
 */
export function networkOf(address = '', bits: 48 | 64 = 64): string {
  const bare = address.replace(AROUND, '');
  if (!isIPv6(bare)) return bare;
  // An IPv4 address may come as a mapped IPv6 one.
  const bytes = ipaddr.process(bare).toByteArray();
  return bytes.length === 4 ? bytes.join('.') : `${Buffer.from(bytes.slice(0, bits / 8)).toString('hex')}::/${bits}`;
}
