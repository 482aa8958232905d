/** The address under which an image element can show a file; "" until it is known. */
export const useDisplayUri = (uri: string): string => uri;
