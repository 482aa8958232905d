import { mkdtemp, readFile, rm } from "node:fs/promises";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import { extname, join, normalize } from "node:path";
import { run, TRIAL_BUILD } from "./run";

const TYPES: Record<string, string> = {
  ".css": "text/css",
  ".html": "text/html; charset=utf-8",
  ".js": "text/javascript; charset=utf-8",
  ".json": "application/json",
  ".png": "image/png",
  ".svg": "image/svg+xml",
  ".ttf": "font/ttf",
  ".wasm": "application/wasm",
  ".webp": "image/webp",
};

type WebApp = { url: string; close(): Promise<void> };

/** Builds the app for the browser into a folder of its own and serves it on a free port until closed. */
export async function serveWebApp(routes = "src/routes", project = "."): Promise<WebApp> {
  const folder = await mkdtemp(join(tmpdir(), "ostrel-web-"));
  const removeFolder = () => rm(folder, { recursive: true, force: true });
  const build = await run(
    "expo",
    ["export", "--platform", "web", "--no-minify", "--output-dir", folder],
    { ...TRIAL_BUILD, OSTREL_ROUTES: routes },
    project,
  );
  if (!build.ok) {
    await removeFolder();
    throw new Error(`The app doesn't build for the browser.\n${build.output}`);
  }

  const server = createServer(async (request, response) => {
    const path = normalize(decodeURIComponent(new URL(request.url ?? "/", "http://localhost").pathname));
    const file = await readFile(join(folder, path)).catch(() => undefined);
    // Every other address belongs to a screen, which the one page draws.
    const isScreen = !file && extname(path) === "";
    if (!file && !isScreen) return void response.writeHead(404).end();
    // The names of these files change with their content. A browser that caches a script also keeps it compiled, like
    // the compiled script on a phone.
    if (file && /^\/(_expo\/static|assets)\//.test(path))
      response.setHeader("Cache-Control", "max-age=31536000, immutable");
    response.setHeader("Content-Type", TYPES[isScreen ? ".html" : extname(path)] ?? "application/octet-stream");
    response.end(file ?? (await readFile(join(folder, "index.html"))));
  });
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
  return {
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    async close() {
      server.closeAllConnections();
      server.close();
      await removeFolder();
    },
  };
}
