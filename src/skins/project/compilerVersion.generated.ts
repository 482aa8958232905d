// Made from the skin compiler by "npm run generate:presentation".
export const skinCompilerVersion = "5638e20dc1d0e2843b1f36cddcfc8d5461815e01f4ab1bdea70be6e2513a11bf";
