/** What differs between installations; the README tells each. */
export const settings = {
  directoryService: import.meta.env.VITE_DIRECTORY_SERVICE ?? '',
  demoPassword: import.meta.env.VITE_DEMO_PASSWORD ?? '',
  /** The name that packages must bear. */
  installation: import.meta.env.VITE_INSTALLATION ?? '',
  updateKey: import.meta.env.VITE_UPDATE_KEY ?? '',
}
