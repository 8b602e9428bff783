import { expect, test } from 'vitest';
import { LabelRoom } from './labelroom';

test('a name needs free room and no equal name nearby', () => {
  const room = new LabelRoom(260);
  expect(room.take('High Street', 0, 0, 40, 8)).toBe(true);
  expect(room.take('Mill Lane', 70, 10, 40, 8)).toBe(false);
  expect(room.take('Mill Lane', 0, 20, 40, 8)).toBe(true);
  expect(room.take('High Street', 0, 200, 40, 8)).toBe(false);
  expect(room.take('High Street', 0, 290, 40, 8, 1.15)).toBe(false);
  expect(room.take('High Street', 0, 290, 40, 8)).toBe(true);
  room.clear();
  expect(room.take('Mill Lane', 70, 10, 40, 8)).toBe(true);
});
