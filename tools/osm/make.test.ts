import { spawnSync } from 'node:child_process';
import { chmodSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';

const folder = mkdtempSync(join(tmpdir(), 'kestrine-osm-'));
afterAll(() => rmSync(folder, { recursive: true }));

function install(name: string, script: string): void {
  writeFileSync(join(folder, name), `#!/bin/sh\n${script}\n`);
  chmodSync(join(folder, name), 0o755);
}

test('a map too large for the memory is told how it can be made', () => {
  install('dpkg', 'echo /java/writer.jar');
  install('java', 'exit 3');
  const env = { ...process.env, PATH: folder, KESTRINE_DATA: folder };
  const command = ['node_modules/tsx/dist/cli.mjs', 'tools/osm/make.ts', 'large.osm.pbf', 'li'];
  expect(spawnSync(process.execPath, command, { env, encoding: 'utf8' }).stderr).toMatch(
    /^The map writer failed\. .* type=hd/m,
  );
});
