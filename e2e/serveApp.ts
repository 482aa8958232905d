import { serveWebApp } from "../scripts/webApp";

/** One build of the app and one of the gallery serve every worker; each hands the app its own server's addresses. */
export default async function serveApp(): Promise<() => Promise<void>> {
  const [app, gallery] = await Promise.all([serveWebApp(), serveWebApp("e2e/gallery")]);
  process.env.OSTREL_WEB_URL = app.url;
  process.env.OSTREL_GALLERY_URL = gallery.url;
  return async () => {
    await Promise.all([app.close(), gallery.close()]);
  };
}
