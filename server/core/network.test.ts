import { expect, test } from 'vitest';
import { networkOf } from './network';

test.each([
  ['an IPv6 home', '2001:db8:1:2::1', '2001:DB8:1:2:ffff::9', true],
  ['the house next door', '2001:db8:1:2::1', '2001:db8:1:3::1', false],
  ['an IPv4 address written as IPv6', '192.0.2.1', '::ffff:192.0.2.1', true],
  ['two IPv4 addresses written as IPv6', '::ffff:192.0.2.1', '::ffff:c000:202', false],
  ['link-local addresses, whatever the interface is called', 'fe80::1%br-lan', 'fe80::2%eth0.1_a', true],
  ['an IPv4 address with the port that some proxies add', '192.0.2.1', '192.0.2.1:4711', true],
  ['an IPv6 home with such ports', '[2001:db8:1:2::1]:4711', '[2001:db8:1:2::9]:4712', true],
])('%s', (_, one, other, isSame) => expect(networkOf(one) === networkOf(other)).toBe(isSame));
