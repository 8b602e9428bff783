import { PerspectiveCamera } from 'three';
import { expect, test } from 'vitest';
import { ViewField } from './viewfield';

test('sees land beyond what is drawn, though not beside or behind the view', () => {
  const camera = new PerspectiveCamera(55, 1, 1, 500);
  camera.position.y = 100;
  camera.updateMatrixWorld();
  const field = new ViewField();
  field.aim(camera);
  const sees = (x: number, z: number) => field.sees({ x, z }, { x: 50, z: 50 });
  expect([sees(0, -900), sees(900, -300), sees(0, 300)]).toEqual([true, false, false]);
});
