import { spawn } from "node:child_process";

/** Settings for test builds on this machine. Nothing listens at these addresses: tests hand others to the page. */
export const TRIAL_BUILD = {
  CI: "1",
  EXPO_OFFLINE: "1",
  EXPO_PUBLIC_OSTREL_API_URL: "http://127.0.0.1:9",
  EXPO_PUBLIC_OSTREL_WS_URL: "ws://127.0.0.1:9/ws",
  EXPO_PUBLIC_OSTREL_WEB_ORIGIN: "http://127.0.0.1:9",
};

type Outcome = { ok: boolean; output: string };

/** Runs a command to its end and keeps what it prints. */
export function run(
  command: string,
  args: string[],
  environment: Record<string, string> = {},
  folder = ".",
): Promise<Outcome> {
  return new Promise((resolve) => {
    const child = spawn(command, args, {
      cwd: folder,
      env: { ...process.env, ...environment },
      stdio: ["ignore", "pipe", "pipe"],
    });
    let output = "";
    const keep = (text: Buffer) => void (output += text.toString());
    child.stdout.on("data", keep);
    child.stderr.on("data", keep);
    child.once("error", (error) => resolve({ ok: false, output: String(error) }));
    child.once("close", (code) => resolve({ ok: code === 0, output: output.trim() }));
  });
}
