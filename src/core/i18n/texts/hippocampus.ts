export default {
  ofBeing: ["{{name}}的记忆", "{{name}}'s memories"],
  subtitle: ["你们一起经历过的事", "What you've been through together"],
};
