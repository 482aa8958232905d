/** Whoever drags a mouse over a text releases it there, which a browser takes for a press. */
export const hasSelectedText = () => getSelection()?.isCollapsed === false;
