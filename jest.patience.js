const { configure } = require("@testing-library/react-native");

// What a test waits for is there in milliseconds, except on a machine that does ten other things.
configure({ asyncUtilTimeout: 10_000 });
