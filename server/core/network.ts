import { isIPv6 } from 'node:net';
import ipaddr from 'ipaddr.js';

/**
 * The part of an address that stands for one household: an IPv4 address, or the first 64 bits of an IPv6 one. Some homes
 * have all networks with the same first 48.
 */
export function networkOf(address: string, bits: 48 | 64 = 64): string {
  if (!isIPv6(address)) return address;
  // An IPv4 address may come as a mapped IPv6 one.
  const bytes = ipaddr.process(address).toByteArray();
  return bytes.length === 4 ? bytes.join('.') : `${Buffer.from(bytes.slice(0, bits / 8)).toString('hex')}::/${bits}`;
}
