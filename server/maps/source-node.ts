import { closeSync, fstatSync, openSync, readSync } from 'node:fs';
import { MapHeader } from '../../src/map/file/header';
import type { RangeSource } from '../../src/map/file/types';

/** A map file of the host's file system. */
export function nodeSource(filePath: string): RangeSource & { close(): void } {
  const file = openSync(filePath, 'r');
  const { size } = fstatSync(file);
  return {
    size,
    readSync(offset, length) {
      const bytes = new Uint8Array(Math.max(0, Math.min(length, size - offset)));
      return bytes.subarray(0, readSync(file, bytes, 0, bytes.length, offset));
    },
    close: () => closeSync(file),
  };
}

/**
 * Reads the header of a map file. Fails with the system's error, or with one that has no code if the file is no map.
 */
export function headerOf(filePath: string): MapHeader {
  const source = nodeSource(filePath);
  try {
    return new MapHeader(source);
  } finally {
    source.close();
  }
}
