/** Whether the designer is there: without it nobody could do anything with a new skin. */
export const canDesignSkins: boolean = true;
