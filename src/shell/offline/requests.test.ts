import { expect, test } from 'vitest';
import { kindOf } from './requests';

const FOLDER = 'https://game.example/play/';
const files = { 'index.html': '', 'assets/viewer-DAU4LUy-.js': '', 'i18n/hu.json': '', 'icons/castle.png': '' };

test.each([
  ['a script', 'assets/viewer-DAU4LUy-.js', {}, 'file'],
  ['texts that may be old in the browser’s own cache', 'i18n/hu.json', { cache: 'no-cache' }, 'file'],
  ['a picture, whatever its query', 'icons/castle.png?v=2', {}, 'file'],
  ['a file that must come anew', 'i18n/hu.json', { cache: 'reload' }, 'other'],
  ['a part of a file', 'icons/castle.png', { headers: { Range: 'bytes=0-' } }, 'other'],
  ['a script of another version', 'assets/viewer-Xi3b_k2Q.js', {}, 'other'],
  ['an enemy', 'models/enemies/bandit.glb?s=1', {}, 'model'],
  ['an enemy that must be new', 'models/enemies/bandit.glb', { cache: 'no-cache' }, 'other'],
  ['the page’s text, for the way out of a stuck version', 'index.html', { cache: 'reload' }, 'other'],
  ['texts outside the game', '/i18n/hu.json', {}, 'other'],
  ['another host', 'https://maps.example/play/i18n/hu.json', {}, 'other'],
  ['a POST request', 'i18n/hu.json', { method: 'POST' }, 'other'],
  ['a country map', 'hu.map?token=x', {}, 'other'],
  ['the game server', 'api/places/area?bbox=1,2,3,4', { headers: { Authorization: 'Bearer x' } }, 'other'],
] satisfies [string, string, RequestInit, string][])('%s', (_, path, init, kind) => {
  expect(kindOf(new Request(new URL(path, FOLDER), init), FOLDER, files)).toBe(kind);
});

test.each([
  ['the game', '?verify=ticket', 'start'],
  ['index.html', 'index.html', 'start'],
  ['a picture by itself', 'icons/castle.png', 'file'],
  ['another page of the host', 'wiki/', 'other'],
])('opening %s', (_, path, kind) => {
  const opened = { method: 'GET', url: new URL(path, FOLDER).href, mode: 'navigate', headers: new Headers() };
  expect(kindOf(opened as Request, FOLDER, files)).toBe(kind);
});
