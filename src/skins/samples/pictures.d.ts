/**
 * Types an imported picture as the number React Native uses for assets.
 */
declare module "*.jpg" {
  const asset: number;
  export default asset;
}
