/**
 * The address of a file or folder inside `folder`. Names come from users and servers: "%", "#" or "?" in them would cut
 * the address short, and no name may lead out of the folder.
 */
export function joinAddress(folder: string, ...names: string[]): string {
  const parts = names.map((name) => {
    if (name === "" || name === "." || name === ".." || /[/\\\0]/.test(name)) throw new Error("Unusable file name");
    return encodeURIComponent(name);
  });
  return folder.replace(/\/*$/, "/") + parts.join("/");
}
