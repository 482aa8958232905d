import { withGradleProperties, type ConfigPlugin } from "expo/config-plugins";

/** With the memory that the template allows, a release build of this many libraries may run out of it. */
const withGradleMemory: ConfigPlugin = (config) =>
  withGradleProperties(config, (project) => {
    for (const line of project.modResults) {
      if (line.type !== "property" || line.key !== "org.gradle.jvmargs") continue;
      line.value = "-Xmx4096m -XX:MaxMetaspaceSize=1024m";
    }
    return project;
  });

export default withGradleMemory;
