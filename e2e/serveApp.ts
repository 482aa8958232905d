import { serveWebApp } from "../scripts/webApp";

/** One build serves every worker; each hands the app the addresses of its own server. */
export default async function serveApp(): Promise<() => Promise<void>> {
  const app = await serveWebApp();
  process.env.OSTREL_WEB_URL = app.url;
  return () => app.close();
}
