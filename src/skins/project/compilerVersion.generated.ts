// Made from the skin compiler by "npm run generate:presentation".
export const skinCompilerVersion = "810429d5d85f1cede8f7e6cf0efcafe3cf590cdf137580839edd06603c864c06";
