import "./core/startup/readAhead";
import "./core/startup/prepare";
import "./global.css";
import "expo-router/entry";
