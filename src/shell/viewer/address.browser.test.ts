import { expect, test, vi } from 'vitest';
import type { Viewer } from '../../view/live';
import { keepView, takeView } from './address';

test('after a reload the player stands where they stood, wherever the map was dragged', () => {
  const cam = { center: () => ({ lat: 48, lon: 20 }), zoom: 17, yawDeg: 30, pitchDeg: 42 };
  keepView({ cam, scene: { markerLonLat: { lat: 47.1, lon: 9.5 } } } as unknown as Viewer);
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  document.dispatchEvent(new Event('visibilitychange'));
  const limits = { minZoom: 14, maxZoom: 19, pitchDeg: 50 };
  expect(takeView(limits)).toEqual({ lat: 47.1, lon: 9.5, zoom: 17, yaw: 30, pitch: 42, explicit: true });
});
