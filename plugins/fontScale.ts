import { AndroidConfig, withAndroidManifest, type ConfigPlugin } from "expo/config-plugins";

/**
 * Another font size reaches the running app, which draws its texts anew; Android would end its screen and build another.
 * Not so with another display size: what is drawn would keep the old pixels.
 */
const withFontScale: ConfigPlugin = (config) =>
  withAndroidManifest(config, (project) => {
    const { $: activity } = AndroidConfig.Manifest.getMainActivityOrThrow(project.modResults);
    activity["android:configChanges"] += "|fontScale";
    return project;
  });

export default withFontScale;
