/** The engine behind the utility classes. */
export { ScopedVariables, Uniwind } from "uniwind";
