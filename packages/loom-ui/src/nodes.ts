import type { ReactNode } from "react";

export type UINodeProps = {
  name: string;
  style?: object;
  appearance?: object;
  children?: ReactNode | ((state: { pressed: boolean }) => ReactNode);
  index?: number;
  itemKey?: string | number;
};

export type UINodeComponent = (props: UINodeProps) => ReactNode;

/**
 * Stands in a skin for a node that the host draws. This app offers no such nodes, so a skin that asks for one fails.
 */
export const UINode: UINodeComponent = ({ name }) => {
  throw new Error(`UI_NODE: ${name}`);
};
