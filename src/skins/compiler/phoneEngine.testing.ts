import { execFileSync } from "node:child_process";
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";

/** Runs the compiler of the phone's engine, which fails on syntax that the engine can't read. */
export function readOnPhone(script: string): void {
  const folder = mkdtempSync(join(tmpdir(), "ostrel-hermes-"));
  const file = join(folder, "skin.js");
  const engine = { linux: "linux64-bin/hermesc", darwin: "osx-bin/hermesc", win32: "win64-bin/hermesc.exe" }[
    process.platform as "linux"
  ];
  try {
    writeFileSync(file, script);
    const options = ["-emit-binary", "-O0", "-w", "-out", join(folder, "skin.hbc"), file];
    execFileSync(join("node_modules/hermes-compiler/hermesc", engine), options, { stdio: "pipe" });
  } finally {
    rmSync(folder, { recursive: true });
  }
}
