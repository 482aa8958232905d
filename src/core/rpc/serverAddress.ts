import { env } from "@/platform/env";

export const API_URL_SETTING = "EXPO_PUBLIC_OSTREL_API_URL";

const SCHEME = /^[a-z][a-z\d+.-]*:\/\//i;
const USER_INFO = /^([a-z][a-z\d+.-]*:\/\/)[^/?#@]*@/i;

export function normalizeBaseURL(setting: string): string {
  const text = setting.trim();
  if (!text) throw new Error(`Missing ${API_URL_SETTING}`);
  const withScheme = text.startsWith("//") ? `http:${text}` : SCHEME.test(text) ? text : `http://${text}`;
  const address = withScheme.replace(USER_INFO, "$1");
  try {
    const url = new URL(address);
    return url.protocol + "//" + url.host + url.pathname.replace(/\/+$/, "");
  } catch {
    return address.replace(/\/+$/, "");
  }
}

/** The address that calls, downloads and uploads are built on; no "/" at its end. */
export function buildCompanionRPCBaseURL(): string {
  return normalizeBaseURL(env.apiBaseUrl);
}

/** The address of a file that is downloaded by itself, not as part of an answer. */
export function buildContentURL(resource: string, query: Record<string, string>): string {
  const parameters = Object.entries(query).map(([name, value]) => `${name}=${encodeURIComponent(value)}`);
  return `${buildCompanionRPCBaseURL()}/${resource}/content?${parameters.join("&")}`;
}

/** A phone that runs development code finds the server on the machine that served the code. */
function developmentHost(): string {
  const served = env.developmentHosts.find((host) => host !== "");
  if (!served) return "127.0.0.1";
  try {
    return new URL(served.includes("://") ? served : `http://${served}`).hostname;
  } catch {
    return served.split(":")[0]!;
  }
}

export function buildCompanionWSURL(): string {
  return env.webSocketUrl.trim() || `ws://${developmentHost()}:8191/ws`;
}

// Public domains of a tunnel service that puts a warning page before the server unless a header asks it not to.
const TUNNEL_DOMAINS = ["ngrok.io", "ngrok.app", "ngrok.dev", "ngrok-free.app", "ngrok-free.dev"];

export function isTunnel(baseURL: string): boolean {
  try {
    const { hostname } = new URL(baseURL);
    return TUNNEL_DOMAINS.some((domain) => hostname === domain || hostname.endsWith(`.${domain}`));
  } catch {
    return false;
  }
}
