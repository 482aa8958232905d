/** Tests import this file as "@/platform/openAddress.node" to read the addresses. */
export const openedAddresses: string[] = [];

export async function openAddress(address: string): Promise<void> {
  openedAddresses.push(address);
}
