// Made from the skin compiler by "npm run generate:presentation".
export const skinCompilerVersion = "efac2ea48dc6dbb6dcf852bc96f2603de0a98a74575badc6a0a6e9cdebfa3b1f";
