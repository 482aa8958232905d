/**
 * The address of something inside a folder. Names come from users and servers: they may hold "%", "#" or "?", which
 * would cut the address short, and must never lead out of the folder.
 */
export function joinAddress(folder: string, ...names: string[]): string {
  const parts = names.map((name) => {
    if (name === "" || name === "." || name === ".." || /[/\\\0]/.test(name)) throw new Error("Unusable file name");
    return encodeURIComponent(name);
  });
  return folder.replace(/\/*$/, "/") + parts.join("/");
}
