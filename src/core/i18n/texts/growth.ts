export default {
  makeQuote: ["做成留念", "Make a keepsake"],
};
