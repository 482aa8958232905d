/** True after the user has selected text with the mouse: the browser reports the end of that as a press. */
export const hasSelectedText = () => getSelection()?.isCollapsed === false;
