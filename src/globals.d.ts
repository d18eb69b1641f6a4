/** The version of the app's resources, from package.json. */
declare const __APP_VERSION__: string
