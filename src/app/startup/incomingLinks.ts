import { env } from "@/platform/env";

/** The router's hook for incoming links. */
export function redirectSystemPath({ path }: { path: string }): string {
  return appPathOf(path, env.webOrigin);
}

/** Opens links to the app on the product's web pages; every other path is the router's to judge. */
export function appPathOf(path: string, webOrigin: string): string {
  try {
    const address = new URL(path, webOrigin);
    const opensApp = address.pathname === "/app" || address.pathname.startsWith("/app/");
    return opensApp && address.origin === new URL(webOrigin).origin ? "/" : path;
  } catch {
    return path;
  }
}
