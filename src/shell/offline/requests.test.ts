import { expect, test } from 'vitest';
import { kindOf } from './requests';

const origin = 'https://game.example';
const server = [`${origin}/game`, `${origin}/places/area`];

test.each([
  ['the folder itself', '/play/', {}, 'code'],
  ['the page with a query', '/play/index.html?v=1', {}, 'code'],
  ['a script', '/play/app.JS', {}, 'code'],
  ['a script whose name changes with it', '/play/assets/viewer-DAU4LUy-.js', {}, 'content'],
  ['a dictionary', '/i18n/hu.json', {}, 'code'],
  ['a picture', '/icons/poi/castle.png?v=2', {}, 'content'],
  ['an enemy', '/models/bandit.glb?s=1', {}, 'model'],
  ['an enemy that must be new', '/models/bandit.glb', { cache: 'no-cache' }, 'other'],
  ['another host', 'https://maps.example/data.json', {}, 'other'],
  ['something sent', '/i18n/hu.json', { method: 'POST' }, 'other'],
  ['a part of a sound', '/audio/ambient.mp3', { headers: { Range: 'bytes=0-' } }, 'other'],
  ['the player’s own data', '/data.json', { headers: { Authorization: 'Bearer x' } }, 'other'],
  ['a country map', '/maps/hu.map?token=x', {}, 'other'],
  ['the list of maps', '/maps.json', {}, 'other'],
  ['the game server', '/places/area?bbox=1,2,3,4', {}, 'other'],
  ['a page whose folder is called like an address of the server', '/game/', {}, 'code'],
] satisfies [string, string, RequestInit, string][])('%s', (_, path, init, kind) => {
  expect(kindOf(new Request(new URL(path, origin), init), { origin, server })).toBe(kind);
});
