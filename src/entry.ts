import "@/app/startup/readAhead";
import "@/app/startup/prepare";
import "./global.css";
import "expo-router/entry";
