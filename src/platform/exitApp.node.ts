/** Tests import this file as "@/platform/exitApp.node" to read the count. */
export const exits = { count: 0 };

export function exitApp(): void {
  exits.count++;
}
