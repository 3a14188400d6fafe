/** No device is at hand in CI: this generates both native projects and reads them against needs.ts. */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { BUILDS, EVERY_BUILD, type Need } from './needs';
import { androidPermissions, type Projects, prebuild, usageTexts } from './projects';

async function main(): Promise<void> {
  const faults = await Promise.all(
    BUILDS.map(async ({ settings, needs }) => {
      const folder = mkdtempSync(join(tmpdir(), 'native-'));
      try {
        return [...faultsOf(await prebuild(folder, settings), { ...EVERY_BUILD, ...needs })];
      } finally {
        rmSync(folder, { recursive: true, force: true });
      }
    }),
  );
  for (const fault of new Set(faults.flat())) {
    console.log(fault);
    process.exitCode = 1;
  }
}

function* faultsOf(projects: Projects, needs: Record<string, Need>): Generator<string> {
  const permissions = new Set(androidPermissions(projects.manifest));
  const texts = usageTexts(projects.infoPlist);

  for (const [name, need] of Object.entries(needs)) {
    for (const permission of need.permissions ?? []) {
      if (!permissions.has(permission)) yield `${name}: Android lacks ${permission}`;
    }
    for (const key of need.usageTexts ?? []) {
      if (!texts.has(`NS${key}UsageDescription`)) yield `${name}: iOS has no text for ${key}`;
    }
    for (const file of Object.keys(projects) as (keyof Projects)[]) {
      for (const text of need.has?.[file] ?? []) {
        if (!projects[file].includes(text)) yield `${name}: ${file} lacks ${text}`;
      }
      for (const text of need.lacks?.[file] ?? []) {
        if (projects[file].includes(text)) yield `${name}: ${file} has ${text}`;
      }
    }
  }

  const needed = new Set(Object.values(needs).flatMap(need => need.permissions ?? []));
  for (const permission of permissions.difference(needed)) {
    yield `Android asks for ${permission}: name its use in needs.ts, or block it in app.json`;
  }
  for (const [key, text] of texts) {
    if (!/\p{Script=Han}/u.test(text)) yield `${key} is not Chinese: "${text}"`;
  }
}

main();
