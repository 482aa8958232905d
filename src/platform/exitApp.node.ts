/** For tests to read ("@/platform/exitApp.node"). */
export const exits = { count: 0 };

export function exitApp(): void {
  exits.count++;
}
